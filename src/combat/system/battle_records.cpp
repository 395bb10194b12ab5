// How a battle reacts to reports from the board, and the statistics for the server.

#include "board/system/drop_collection_system.h"
#include "combat/hud/battle_controls.h"
#include "combat/system/combat_system_base.h"
#include "combat/system/tag_team_combat_flow.h"
#include "data/rules/feature_controller.h"

namespace game {

namespace {

// Without a board this counts as playing by hand.
bool IsAutoPlaying() {
    const DropCollectionSystem* board = DropCollectionSystem::TypedInstance();
    return board && board->AutoPlay;
}

// Returns the entry with this key, and adds it if there is none.
template <class Wrapper, class Key>
Wrapper& Entry(std::vector<Wrapper>& wrappers, Key Wrapper::* key, Key value) {
    const auto found = std::ranges::find(wrappers, value, key);
    if (found != wrappers.end()) return *found;
    // Relies on the key being the first member of the wrapper and the number the second. The
    // returned reference holds only until the next entry is added.
    wrappers.push_back({value, 0});
    return wrappers.back();
}

}  // namespace

// ---- Reports from the board ----

void CombatSystemBase::PlayerProcessStarted(CollectionSystemBase*, const CollectionEventArgs&) {
    if (!TypedCombatFlow) return;
    TypedCombatFlow->DisableTagging();
    if (Specials) Specials->DeactivateFx();
    SetConsumablesEnabled(false);
    // The autoplay button is left as it is while the board plays itself, and in the opponent's
    // turn.
    if (TypedCombatFlow->CurrentTurn == eTurn::Player && !IsAutoPlaying()) AutoplayInteractable(false);
}

void CombatSystemBase::PlayerProcessComplete(CollectionSystemBase*, const CollectionEventArgs&) {
    // Only clears a flag on the flow; no step of the battle runs inside the board's callback.
    if (CombatFlow) CombatFlow->WaitForPlayerCollectionProcess = false;
}

// Takes back what PlayerProcessStarted() switched off. During autoplay it stops halfway: tagging
// and effects return, but the consumables stay disabled.
void CombatSystemBase::PlayerProcessCancelled(CollectionSystemBase*, const CollectionEventArgs&) {
    if (!TypedCombatFlow) return;
    TypedCombatFlow->EnablePlayerTeamTagging(true);
    TypedCombatFlow->EnableEnemyTeamTagging(true);
    if (Specials) Specials->ActivateFx();
    if (IsAutoPlaying()) return;
    SetConsumablesEnabled(true);
    AutoplayInteractable(true);
}

void CombatSystemBase::OpponentProcessComplete(CollectionSystemBase*, const CollectionEventArgs&) {
    if (CombatFlow) CombatFlow->WaitForOpponentCollectionProcess = false;
}

void CombatSystemBase::PostOpponentCollectionSpawnComplete(CollectionSystemBase*, const CollectionEventArgs&) {
    if (CombatFlow) CombatFlow->WaitForPostOpponentTurnCollectionSpawn = false;
}

// Clearing the whole board makes the protagonist's special ready, once it is unlocked.
void CombatSystemBase::HandleCustomCollectionEvent(CollectionSystemBase*, const CollectionEventArgs& args) {
    // Other kinds of collection events pass through here too and are told apart by their type.
    if (!dynamic_cast<const DropCollectionSystem::DropCollectionEventArgs*>(&args) || !TypedCombatFlow ||
        !FeatureController::IsFeatureUnlocked(Feature::ProtagonistSpecial))
        return;
    // Set before the check below, so that the check can take it into account.
    TypedCombatFlow->ProtagonistSpecialActivated = true;
    TypedCombatFlow->CheckForSpecialActivation(false);
}

// ---- Statistics ----

void CombatSystemBase::AddBoardEvent(BoardEvent type, int count) {
    Entry(BoardEvents, &BoardEventWrapper::Type, type).Count += count;
}

void CombatSystemBase::TrackDamageDealt(int value, int ofAttack) {
    int& greatest = Entry(ScopedDamageTotals, &BattleScopeWrapper::Scope, BattleScope::Attack).Value;
    // Done with the reference before the next Entry() call, which may grow the vector and move its
    // entries. Calls with (30, 30), (20, 50) and (10, 10) leave 50 for Attack, the greatest single
    // number, and 60 for Battle, the sum of the first values.
    greatest = std::max({greatest, value, ofAttack});
    Entry(ScopedDamageTotals, &BattleScopeWrapper::Scope, BattleScope::Battle).Value += value;
}

}  // namespace game
