/*
 * Wires the combat system and the board together through events, in both directions. A single walk
 * over the links serves for connecting and for disconnecting, which differ only in whether the
 * listener is added or removed, so a link added to the walk is covered by both. A link can depend
 * on an object that one of the systems holds, and it is left out while that object is null.
 */
#include "battle/battle_links.h"

#include "board/core/drop_game_board.h"
#include "board/system/drop_collection_system.h"
#include "combat/system/combat_system_base.h"

namespace game {

namespace {

// For every link, passes to `call` the event, the object that listens to it, and the method that handles it.
template <class Call>
void ForEachLink(Call call) {
    if (CombatSystemBase::IsNull() || CollectionSystemBase::IsNull()) return;
    CombatSystemBase* combat = CombatSystemBase::Instance();
    CollectionSystemBase* board = CollectionSystemBase::Instance();

    call(board->PlayerCollectionStartedEvent, combat, &CombatSystemBase::PlayerProcessStarted);
    // The controller is read anew at each walk. Unlinking therefore reaches the one the board
    // holds at that moment, which must still be the one that was linked if its listener is to be
    // removed.
    if (board->InputController)
        call(board->InputController->InputCompleteEvent, combat, &CombatSystemBase::BeginCombatSequence);
    call(board->PlayerCollectionCompleteEvent, combat, &CombatSystemBase::PlayerProcessComplete);
    call(board->PlayerCollectionCancelledEvent, combat, &CombatSystemBase::PlayerProcessCancelled);
    call(board->OpponentCollectionCompleteEvent, combat, &CombatSystemBase::OpponentProcessComplete);
    call(board->CustomCollectionEvent, combat, &CombatSystemBase::HandleCustomCollectionEvent);
    call(board->PostOpponentSpawnCompleteEvent, combat, &CombatSystemBase::PostOpponentCollectionSpawnComplete);

    call(combat->ForceProcessEvent, board, &CollectionSystemBase::ForceCollect);
    call(combat->CombatSequenceCompleteEvent, board, &CollectionSystemBase::ReadyPlayerCollect);
    call(combat->PrepareForSpecialEvent, board, &CollectionSystemBase::OnSpecialActivated);
    call(combat->ReturnFromSpecialEvent, board, &CollectionSystemBase::OnSpecialComplete);
    call(combat->RoundStartedEvent, board, &CollectionSystemBase::OnRoundStarted);
    // The events for finished turns belong to the flow, not to the combat system, so without a
    // flow these two links are skipped and the others stay.
    if (CombatFlowBase* flow = combat->CombatFlow) {
        call(flow->PlayerTurnCompleteEvent, board, &CollectionSystemBase::ReadyOpponentCollect);
        call(flow->OpponentTurnCompleteEvent, board, &CollectionSystemBase::ReadyPostOpponentSpawn);
    }
}

}  // namespace

void LinkCombatAndCollectionSystems() {
    // The types of event, listener and method change from link to link, so the lambda has to be
    // generic.
    ForEachLink([](auto& event, auto* listener, auto method) { event.Add(listener, method); });
}

void UnLinkCombatAndCollectionSystems() {
    ForEachLink([](auto& event, auto* listener, auto method) { event.Remove(listener, method); });
}

void StopCountingBlocks() {
    // Works on the event itself and doesn't ask for a combat system, unlike the links above.
    const DropCollectionSystem* board = DropCollectionSystem::TypedInstance();
    if (board && board->GameBoardInstance) board->GameBoardInstance->BlocksDestroyedEvent.Clear();
}

}  // namespace game
