/*
 * Runs the player's side of a battle: it builds the members from the saved team, reacts to the
 * tabs, asks who takes over when a creature falls, and decides on switches in auto-play. Auto-play
 * ends in TagTeamMember, which waits for items, refuses to move a stunned creature and otherwise
 * leaves the switch to the base class. Falls, finished switches and the turning on and off of
 * tagging all show or hide the question through AskForNext. Hits on members are passed on as
 * events of the combat system.
 */
#include "combat/team/player_tag_team.h"

#include "board/core/drop_game_board.h"
#include "board/system/drop_collection_system.h"
#include "board/system/drop_controller.h"
#include "combat/hud/battle_controls.h"
#include "combat/hud/combat_tag_tab.h"
#include "combat/hud/flying_numbers.h"
#include "combat/system/tag_team_combat_system.h"
#include "content/catalogue/content_layer.h"
#include "content/catalogue/monsters.h"
#include "content/config/global_config.h"
#include "content/global.h"
#include "content/tables/battle_table_entry.h"
#include "data/layer/data_layer.h"
#include "data/monsters/monster_collection.h"
#include "data/monsters/monster_factory.h"
#include "engine/base/random.h"
#include "engine/scene/reference.h"

namespace game {

REGISTER(PlayerTagTeam)

namespace {

// Whether an item is acting on the creature on the field, so that a switch must wait.
bool IsItemAtWork() {
    // Without a board, or before it has its blocks, no item counts as acting, so a switch goes
    // ahead at once.
    const DropCollectionSystem* board = DropCollectionSystem::TypedInstance();
    const DropGameBoard* blocks = board ? board->GameBoardInstance.Get() : nullptr;
    return blocks && blocks->IsInConsumable();
}

// Returns the lowest grade that is shown: the player's creatures below it look as if they had it. At normal difficulty,
// a battle may set this grade, until the player has won that battle.
MonsterGrade LeastGrade(const UserData& user) {
    // Unset means that there is no lower limit, and PopulateTeam then leaves the looks alone.
    const TagTeamCombatSystem* story = TagTeamCombatSystem::TypedInstance();
    if (!story || !story->BattleData || user.CurrentBattleTier() != BattleTier::Normal) return MonsterGrade::Unset;
    const int pid = story->BattleData->PID;
    const bool was_won = user.GetBattleProgressBit(pid, BattleTier::Normal, pid < Global::GConfig->StartingSidePathID);
    return was_won ? MonsterGrade::Unset : story->BattleData->MinimumPlayerMonsterGrade;
}

}  // namespace

// ---- Members ----

engine::Routine PlayerTagTeam::PopulateTeam() {
    // Without user data or a current team, the routine ends with no members and without calling
    // Welcome.
    const auto user = DataLayer::Instance()->UserGameData;
    const auto* team = user ? user->UserTeamData.GetCurrentTeamData() : nullptr;
    if (!team) co_return;
    // The copy lasts through the wait below, so the sort uses the same ids as the loop even if the
    // saved team changes meanwhile.
    const std::vector<int> members = team->Members;
    std::vector<engine::Async<>> coming;
    for (const int id : members)
        if (const auto monster = MonsterCollection::Instance()->GetMonsterData(id))
            coming.push_back(AddTeamMemberAsync(monster, 0, true));
    // The friendling doesn't become a member. Only its ability and element are kept, and
    // AddInitialCombatEffects uses the ability, so it has to run after this.
    if (FriendlingData)
        if (const auto* friendling = ContentLayer::GetDataObject<ContentMonsterData>(FriendlingData->PID)) {
            FriendlingAbility = engine::ParseEnum(friendling->AbilityID, EffectType::Invalid);
            FriendlingElement = friendling->Element;
        }
    co_await engine::All(coming);
    SortMembers(
        [&](const MonsterData& monster) { return int(std::ranges::find(members, *monster.MUID) - members.begin()); });

    // The limit is applied to the displayed object, and members without one are skipped. With a
    // limit one grade above a member's own, the member is shown at the limit; a member already
    // above it keeps its grade.
    const MonsterGrade least = LeastGrade(*user);
    for (const engine::Ref<CombatantBase>& combatant : Combatants) {
        const auto* member = dynamic_cast<const TagTeamCombatant*>(combatant.Get());
        if (least != MonsterGrade::Unset && member->MonsterObject)
            MonsterFactory::SetGrade(member->MonsterObject, *member->MonsterData->BaseData,
                                     std::max(least, *member->MonsterData->Grade));
    }
    Welcome();
}

// The round number is ignored, because the members come from the saved team and not from the
// battle's table.
engine::Routine PlayerTagTeam::PopulateTeamAtRound(int) {
    return PopulateTeam();
}

void PlayerTagTeam::AddInitialCombatEffects() {
    AddAbilities(FriendlingAbility);
}

// ---- Tagging ----

void PlayerTagTeam::AssignTagTabToCombatant(CombatTagTab* tagTabBottom, CombatantBase* combatant) {
    if (!combatant) return;
    TagTeam::AssignTagTabToCombatant(tagTabBottom, combatant);
    if (!tagTabBottom || !tagTabBottom->Button) return;
    // The tab may still have the handler of an earlier member. Without this, one click would also
    // ask for that member.
    tagTabBottom->Button->Clicked.RemoveAll();
    tagTabBottom->Button->Clicked.Add(this,
                                      [this, member = engine::Ref(combatant)] { TagMember(member.Get(), false); });
}

engine::Routine PlayerTagTeam::TagTeamMember(CombatantBase* combatant, bool friendlingTag) {
    // The wait below can last many frames. The reference is taken before it and tested after it,
    // in case the creature is gone by then.
    const engine::Ref<CombatantBase> next = combatant;
    while (IsItemAtWork()) co_await engine::NextFrame();
    if (!next) co_return;
    // A stunned creature that still stands can't leave the field, and the player sees the stunned
    // sign instead. One that is knocked out can be replaced, stunned or not.
    if (CurrentCombatant && !CurrentCombatant->IsKnockedOut() && CurrentCombatant->IsStunned) {
        const CombatSystemBase& combat = *CombatSystemBase::Instance();
        // The right display serves a team on the right, and also a left team that has no display
        // of its own.
        const bool is_left = Orientation == CombatOrientation::Left && combat.LeftNumberDisplay;
        if (FlyingNumbers* display = is_left ? combat.LeftNumberDisplay : combat.RightNumberDisplay)
            display->PlayFlyingNumber(FlyingNumberType::Stunned, 0, false);
    } else {
        co_await TagTeam::TagTeamMember(next, friendlingTag);
    }
    // If the switch was refused, a fallen creature still has to be replaced, so keep asking the player who takes over.
    const bool is_still_asked = CurrentCombatant && CurrentCombatant->IsKnockedOut();
    if (!is_still_asked) AskForNext(false);
}

engine::Routine PlayerTagTeam::SwitchTeamMemberCoroutine(CombatantBase* taggingInCombatant, bool friendlingTag) {
    // This removes the banner of the creature being replaced, before the base class starts the
    // switch.
    if (KOBanner) KOBanner->HideKOBanner();
    co_await TagTeam::SwitchTeamMemberCoroutine(taggingInCombatant, friendlingTag);
    // TeamMemberDied can show the banner again while the switch runs. It is hidden only if the
    // creature now on the field stands; otherwise the banner is about that creature and has to
    // stay.
    const bool fell_on_its_way_out = KOBanner && KOBanner->Showing && CurrentCombatant &&
                                     !CurrentCombatant->IsGoingKO && !CurrentCombatant->IsKnockedOut();
    if (fell_on_its_way_out) KOBanner->HideKOBanner();
}

void PlayerTagTeam::EnableTagging(bool playTransitionInAnimation) {
    TagTeam::EnableTagging(playTransitionInAnimation);
    // Health may not have reached 0 while a fall is under way, so both states count. With a
    // creature that stands, this call clears a question left from before.
    AskForNext(CurrentCombatant && (CurrentCombatant->IsGoingKO || CurrentCombatant->IsKnockedOut()));
}

// Shows or hides the question who takes over, and the highlights on the tabs of the waiting members.
void PlayerTagTeam::AskForNext(bool asks) {
    // The hints are cleared only when the question appears; hiding it leaves the board as it is.
    if (DropCollectionSystem* board = asks ? DropCollectionSystem::TypedInstance() : nullptr) board->ClearHints();
    if (FullScreenTagTabObject) FullScreenTagTabObject->SetActive(asks);
    for (const engine::Ref<CombatantBase>& member : Combatants)
        if (member && member->TagTab && member != CurrentCombatant) member->TagTab->EnableHighlight(asks);
}

void PlayerTagTeam::DisableTagging() {
    TagTeam::DisableTagging();
    AskForNext(false);
}

// ---- Damage and falls ----

void PlayerTagTeam::TeamMemberDied(CombatantBase* Combatant) {
    // In the player's own turn, the turn indicator stays: they may still move, with another creature.
    const CombatSystemBase* battle = CombatSystemBase::IsNull() ? nullptr : CombatSystemBase::Instance();
    if (battle && battle->TypedCombatFlow && battle->TypedCombatFlow->CurrentTurn != eTurn::Player)
        TagTeam::TeamMemberDied(Combatant);
    // Only a fall on the field brings the banner and the question; a member that falls while
    // waiting needs no replacement.
    if (!KOBanner || !Combatant->InBattle) return;
    // If nobody else stands, there is no one to choose, so neither the banner nor the question
    // appears.
    const bool others_stand = std::ranges::any_of(Combatants, [Combatant](const engine::Ref<CombatantBase>& member) {
        return member && member != Combatant && !member->IsKnockedOut();
    });
    if (!others_stand) return;
    KOBanner->ShowKOBanner(Combatant->MonsterData->BaseData->InterfaceName);
    const DropCollectionSystem* board = DropCollectionSystem::TypedInstance();
    if (board && board->Controller() && board->Controller()->CanChangeHeld())
        board->Controller()->CancelMove();  // this also asks who takes over, and the question covers the board
    else if (TaggingEnabled && board && board->IsMoveAwaited())
        AskForNext(true);  // otherwise EnableTagging asks later
}

// Unlike the enemy team, this one raises the event without tracking the damage.
void PlayerTagTeam::HandleCombatantHit(CombatantBase* Combatant, int HitAmount, ElementType damageType) {
    if (!CombatSystemBase::IsNull())
        CombatSystemBase::Instance()->DamageTakenEvent.Raise(this, {Combatant, HitAmount, damageType});
}

// ---- Auto-play ----

void PlayerTagTeam::ForceTagDecision() {
    // The decision runs as a routine of its own, so this returns before any switch is complete.
    Start(MakeTagDecision());
}

// Decides in steps: stay with a ready special, stay if healthy enough and not at a disadvantage,
// switch to a good member with full health, and only then take whoever stands. A creature that
// can't fight skips both reasons to stay.
engine::Routine PlayerTagTeam::MakeTagDecision() {
    const engine::Ref<CombatantBase> front = CurrentCombatant;
    if (!front) co_return;
    const bool can_fight = !front->IsKnockedOut() && front->CanAttack;
    const ElementType opposing = front->Opponent ? front->Opponent->CombatantElement : ElementType::None;
    if (can_fight && front->SpecialIsReady()) co_return;
    // The opposing element is passed as the attacker, so this asks whether the opponent does extra
    // damage. With 30 of 100 health and no such disadvantage the creature stays; with 25 it
    // doesn't, as the limit itself is excluded.
    if (can_fight && front->CurrentHealthPercentage() > 0.25f && !IsElementStronger(front->CombatantElement, opposing))
        co_return;
    // Members that do extra damage come first, then those that do the usual damage. If the rest
    // all do less, the list is empty. Among equals, chance decides.
    const Members best = BestAgainst(opposing, GetCombatantsWithFullHealth());
    if (!best.empty()) {
        co_await TagTeamMember(best[size_t(engine::RandomInt(0, int(best.size())))], false);
        co_return;
    }
    // With no good replacement, a creature that can still fight stays despite low health or a bad
    // element.
    if (can_fight) co_return;
    // As a last resort, the first member in team order that isn't knocked out is asked for,
    // whatever its health or element.
    for (const engine::Ref<CombatantBase>& member : Combatants) {
        if (!member || member->IsKnockedOut()) continue;
        co_await TagTeamMember(member, false);
        co_return;
    }
}

// The argument is ignored: the battle's specials decide if there are any, and otherwise the
// creature on the field. That creature must be able to act, while the base class looks only at the
// charge.
bool PlayerTagTeam::MakeSpecialDecision(CombatantBase*) {
    const CombatSystemBase* combat = CombatSystemBase::IsNull() ? nullptr : CombatSystemBase::Instance();
    if (combat && combat->Specials) return combat->Specials->CanActivateSpecial();
    return CurrentCombatant && CurrentCombatant->CanUseSpecial();
}

float PlayerTagTeam::GetSpecialDamage(CombatantBase* combatantToCheck) {
    if (CombatSystemBase::IsNull() || !combatantToCheck) return 0;
    const BattleSpecials* specials = CombatSystemBase::Instance()->Specials;
    // When the special isn't the protagonist's, the creature's own effect is estimated. Either
    // way, the last argument makes protagonist damage count as the opponent's full health.
    if (!specials || specials->CurrentType != SpecialType::Protagonist)
        return EstimateSpecial(combatantToCheck->MonsterData->SpecialCombatEffect, *combatantToCheck, true);
    const bool is_male = DataLayer::Instance()->UserGameData->gender == Gender::Male;
    return EstimateSpecial(is_male ? EffectType::ProtagonistSpecialMale : EffectType::ProtagonistSpecialFemale,
                           *combatantToCheck, true);
}

}  // namespace game
