/*
 * Splits a battle into timed turns by comparing the fight and the board with what they were at the
 * previous call of Look(). Changes become moments of the turn in progress, and some of them also
 * end it or begin another. Where a change belongs to a new turn, the switch comes before the note,
 * so the order of the steps matters. Finished turns are collected in `turns_`.
 */
#include "devtools/turn_watch.h"

#include <utility>

#include "board/ai/drop_opponent_collector.h"
#include "board/core/drop_game_board.h"
#include "board/system/drop_collection_system.h"
#include "board/system/drop_controller.h"
#include "board/system/drop_danger_zone_collector.h"
#include "combat/system/combat_system_base.h"
#include "combat/system/tag_team_combat_flow.h"
#include "engine/base/text.h"
#include "engine/core/loop.h"

namespace game {

std::string TurnWatch::Turn::Timeline() const {
    const auto number = [](double value) { return engine::FormatNumber(value, "0.00"); };
    std::string text = (is_enemys ? "The enemy's turn: " : "The player's move: ") + number(seconds) + " s\n";
    double last = 0;
    for (const Moment& moment : moments) {
        // The second number is the time since the previous moment, or since the turn began for the
        // first one: moments at 0.50 and 1.25 show +0.50 and +0.75.
        text += "  " + number(moment.at) + "  +" + number(moment.at - last) + "  " + moment.what + "\n";
        last = moment.at;
    }
    return text;
}

// A turn still in progress is overwritten and doesn't reach `turns_`, so call End() first to keep
// it.
void TurnWatch::Begin(bool is_enemys) {
    turn_ = {.is_enemys = is_enemys};
    is_running_ = true;
    begun_at_ = engine::Clock::RealNow();
}

void TurnWatch::End() {
    if (!is_running_) return;
    is_running_ = false;
    turn_.seconds = engine::Clock::RealNow() - begun_at_;
    turns_.push_back(std::move(turn_));
}

void TurnWatch::Note(std::string what) {
    if (is_running_) turn_.moments.push_back({engine::Clock::RealNow() - begun_at_, std::move(what)});
}

// Notes only changes, so a span that stays on for many frames gives one beginning and one end. The
// span is updated even between turns, when Note() drops the text.
bool TurnWatch::Follow(Span& span, bool is_on, const std::string& who) {
    if (span.is_on == is_on) return false;
    span.is_on = is_on;
    Note(who + (is_on ? span.begins : span.ends));
    return !is_on;
}

void TurnWatch::Look() {
    const CombatSystemBase* fight = CombatSystemBase::Existing();
    const TagTeamCombatFlow* flow = fight ? fight->TypedCombatFlow.Get() : nullptr;
    const DropCollectionSystem* board = DropCollectionSystem::TypedInstance();
    if (!flow || !flow->PlayerTeam || !flow->EnemyTeam || !board || !board->Controller()) return;

    // The player's move begins with a drop, or with a special.
    const int drops = std::exchange(drops_, board->Controller()->Drops);
    const bool was_awaited = std::exchange(was_awaited_, flow->WaitForPlayerCollectionProcess);
    if (drops != drops_ && !board->IsEnemyMove) Begin(false);
    // If a drop in this frame has already begun the move, `is_running_` is set and the move
    // doesn't begin twice.
    if (was_awaited && !was_awaited_ && !is_running_) Begin(false);
    if (is_running_ && !turn_.is_enemys && flow->CurrentTurn == eTurn::Enemy) {
        End();
        Begin(true);
    }
    if (std::exchange(round_, fight->CurrentRoundIndex) != round_) {
        Note("the next round");
        turn_.has_new_round = true;
    }
    LookAtBoard();
    LookAt(sides_[0], *flow->PlayerTeam);
    LookAt(sides_[1], *flow->EnemyTeam);
    // `was_changing_` still holds the state of the previous frame, so this is true only in the
    // frame in which the enemy's change ends.
    const bool has_replaced = was_changing_ && !sides_[1].changes.is_on;
    was_changing_ = sides_[1].changes.is_on;
    // The turn of the enemy's next creature begins.
    if (has_replaced && turn_.is_enemys && flow->CurrentTurn == eTurn::Enemy) {
        End();
        Begin(true);
    }
    // Comes last so that the moments of this frame still enter the turn. Without a turn in
    // progress, End() does nothing.
    if (flow->WaitForPlayerCollectionProcess && board->Controller()->IsEnabled() && board->IsAtRest()) End();
}

void TurnWatch::LookAtBoard() {
    const DropCollectionSystem& board = *DropCollectionSystem::TypedInstance();
    Follow(thinks_, board.IsEnemyMove && board.OpponentCollector->IsMoving);
    Follow(matches_, board.GameBoardInstance->IsCollecting);
    Follow(fills_, board.IsFilling());
    // Has to be read before Follow() updates `falls_`. A fall that starts while no blocks match
    // leaves `cascade` alone; two that start during matches make it 2.
    const bool begins_to_fall = !falls_.is_on && board.GameBoardInstance->IsInTransition();
    if (begins_to_fall && matches_.is_on) ++turn_.cascade;
    Follow(falls_, board.GameBoardInstance->IsInTransition());
    Follow(burns_, !board.DangerZone->Collection.empty());
}

void TurnWatch::LookAt(Side& side, const TagTeam& team) {
    CombatantBase* front = team.CurrentCombatant;
    if (!front) return;
    const std::string who = std::string(side.name) + " ";
    const bool is_player_side = &side == &sides_[0];
    // An attack without a drop: the player used a special.
    if (is_player_side && team.AttackRoutine && !side.strikes.is_on && (turn_.is_enemys || turn_.has_new_round)) {
        End();
        Begin(false);
    }
    // Comes after the possible switch above, so that the attack is noted in the new turn.
    Follow(side.strikes, bool(team.AttackRoutine), who);
    // Compared only while the same creature is in front; otherwise the difference would mix the
    // health of two creatures. A drop from 100 to 70 is noted as -30.
    if (front == side.front && front->CurrentHealth() != side.health)
        Note("  " + who + std::to_string(front->CurrentHealth() - side.health));
    if (front == side.front && front->CurrentSpecial() < side.special) {
        Note("  it is a special");
        turn_.has_special = true;
    }
    side.front = front;
    side.health = front->CurrentHealth();
    side.special = front->CurrentSpecial();
    const bool has_fallen = Follow(side.falls, front->IsGoingKO, who);
    Follow(side.changes, team.IsSwitching(), who);
    // Looks at the state rather than its beginning, so a change that lasts into the next turn
    // marks that one too.
    turn_.has_change |= side.falls.is_on || side.changes.is_on;
    if (has_fallen && turn_.is_enemys && is_player_side) End();  // the player has to choose the next creature
}

}  // namespace game
