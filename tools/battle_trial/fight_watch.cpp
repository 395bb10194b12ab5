/*
 * Gathers statistics about a running fight by comparing its state from frame to frame. Look()
 * hooks the event counters to the fight once, then hands both teams to Follow(), which remembers
 * the creature on the field before an attack and judges the blow afterwards. Both write to one
 * tally, so skipped frames can hide a short phase between two attacks. The tallies of several
 * fights are merged with Tally::Add() and shown by Tally::Print().
 */
#include "fight_watch.h"

#include <algorithm>
#include <cstdio>
#include <utility>

#include "combat/system/combat_system_base.h"
#include "combat/system/tag_team_combat_flow.h"

using game::CombatantBase;

void FightWatch::Tally::Add(const Tally& other) {
    fights += other.fights;
    for (const auto side : {&Tally::ours, &Tally::theirs})
        for (const auto count :
             {&Side::fallen, &Side::struck, &Side::felled, &Side::struck_evenly, &Side::felled_evenly})
            this->*side.*count += other.*side.*count;
    for (const auto count : {&Tally::specials, &Tally::changes, &Tally::items, &Tally::dangers})
        this->*count += other.*count;
    // A record isn't summed: 120 and 90 give 120.
    greatest_blow = std::max(greatest_blow, other.greatest_blow);
}

void FightWatch::Tally::Print() const {
    // The divisor is at least 1, so a side that was never hit shows 0 % instead of dividing by
    // zero.
    const auto percent = [](int part, int all) { return 100 * part / std::max(all, 1); };
    const auto each = [this](int count) { return double(count) / std::max(fights, 1); };
    std::printf(
        "%d%% of the defeated enemies fell to a single attack (own creatures: %d%%). An attack on full health is "
        "enough in %d%% (%d%%), without a stronger element in %d%% (%d%%). "
        "Per fight %.1f specials, %.1f switches, %.1f items\n",
        percent(theirs.felled, theirs.fallen), percent(ours.felled, ours.fallen), percent(theirs.felled, theirs.struck),
        percent(ours.felled, ours.struck), percent(theirs.felled_evenly, theirs.struck_evenly),
        percent(ours.felled_evenly, ours.struck_evenly), each(specials), each(changes), each(items));
}

void FightWatch::Listen(game::CombatSystemBase& fight) {
    if (heard_ == &fight) return;
    heard_ = &fight;
    // The handlers keep references into `tally_`, so this object must stay where it is while they
    // are subscribed.
    const auto increase = [](int& count) { return [&count] { ++count; }; };
    fight.MonsterSpecialUsedEvent.Add(&subscriptions_, increase(tally_.specials));
    fight.PlayerSpecialUsedEvent.Add(&subscriptions_, increase(tally_.specials));
    fight.BattleBoosterUsed.Add(&subscriptions_, increase(tally_.items));
}

// While `rests` is true, the other team can't attack, and `front` follows the creature on the field. Otherwise `front`
// keeps the state from before the attack, to compare it afterwards.
void FightWatch::Follow(Front& front, Side& side, const game::TagTeam& team, bool rests) {
    const bool has_rested = std::exchange(front.rests, rests);
    CombatantBase* struck = front.who;
    // Judges a blow on the first resting frame after the attack, or earlier if the creature is
    // knocked out, before another takes its place. With 100 of 100 health before and 40 after,
    // `struck` grows by 1 and `felled` by 0.
    if (struck && (rests ? !has_rested : struck->IsKnockedOut())) {
        if (front.is_whole && struck->CurrentHealth() < struck->HealthMax()) {
            ++side.struck;
            side.felled += struck->IsKnockedOut();
            side.struck_evenly += !front.fears;
            side.felled_evenly += !front.fears && struck->IsKnockedOut();
        }
        // Without this, a knocked out creature would be counted again in the next frame.
        front.who = nullptr;
    }
    CombatantBase* now = team.CurrentCombatant;
    if (rests && now && !now->IsKnockedOut()) {
        front.who = now;
        front.is_whole = now->CurrentHealth() == now->HealthMax();
        front.fears = now->Opponent && game::ElementFactor(now->CombatantElement, now->Opponent->CombatantElement) > 1;
    }
    const int lying =
        int(std::ranges::count_if(team.Combatants, [](const auto& each) { return each && each->IsKnockedOut(); }));
    // Only a rise counts: from 1 to 2 adds 1, while a drop from 3 to 0 adds nothing.
    side.fallen += std::max(lying - std::exchange(front.lying, lying), 0);
}

void FightWatch::Look() {
    game::CombatSystemBase* fight = game::CombatSystemBase::Existing();
    const game::TagTeamCombatFlow* flow = fight ? fight->TypedCombatFlow.Get() : nullptr;
    if (!flow || !flow->PlayerTeam || !flow->EnemyTeam) return;
    Listen(*fight);
    // Must be read before Follow(), which replaces it; the comparison below needs both creatures.
    const CombatantBase* before = ours_.who;
    const bool is_same_round = std::exchange(round_, fight->CurrentRoundIndex) == round_,
               is_players_turn = flow->CurrentTurn == game::eTurn::Player;
    Follow(ours_, tally_.ours, *flow->PlayerTeam, is_players_turn);
    // Enemies rest only in the part of the player's turn in which the flow still waits for the
    // player's collection.
    Follow(theirs_, tally_.theirs, *flow->EnemyTeam, is_players_turn && flow->WaitForPlayerCollectionProcess);
    const CombatantBase* first = flow->PlayerTeam->Combatants.empty() ? nullptr : flow->PlayerTeam->Combatants[0].Get();
    // Assigned anew in each frame, not added up, so one fight contributes 0 or 1.
    tally_.dangers = tally_.ours.fallen > 0 || (first && first->CurrentHealthPercentage() < 1.0f / 3);
    const CombatantBase* now = ours_.who;
    if (is_same_round && before && now && before != now && !before->IsKnockedOut()) ++tally_.changes;
    for (const game::BattleScopeWrapper& damage : fight->ScopedDamageTotals)
        if (damage.Scope == game::BattleScope::Attack) tally_.greatest_blow = damage.Value;
}
