/*
 * Ties a dialogue to the player's moves by waiting on conditions that read the board, and for the
 * next move also the battle, anew. Without a board, no move counts as awaited: NextMoveAction then
 * keeps waiting in CanMove, while CarryAction and MovedAction return.
 */
#include "tutorial/actions/board_actions.h"

#include "board/system/drop_collection_system.h"
#include "board/system/drop_controller.h"
#include "combat/system/combat_system_base.h"
#include "tutorial/dialogue/dialogue_system.h"
#include "tutorial/tutorial_system.h"

namespace game {

STATEMENT_ACTIONS(CarryAction, NextMoveAction, MovedAction)

namespace {

bool IsMoveAwaited() {
    const DropCollectionSystem* board = DropCollectionSystem::TypedInstance();
    return board && board->IsMoveAwaited();
}

// Whether the player can make a move now: all effects of the last one have been shown.
bool CanMove() {
    const CombatFlowBase* flow = CombatSystemBase::CurrentFlow();
    const DropCollectionSystem* board = DropCollectionSystem::TypedInstance();
    return IsMoveAwaited() && board->Controller() && board->Controller()->IsEnabled() && flow && flow->HasTurnBegun &&
           !DialogueSystem::Instance()->IsAttackShown();
}

}  // namespace

engine::Routine CarryAction::PerformAction() {
    const DropCollectionSystem* board = DropCollectionSystem::TypedInstance();
    const engine::Ref<DropController> controller = board ? board->Controller() : nullptr;
    // A move that has started but has no DestinationColumn yet holds this wait, so the count
    // doesn't change in the middle of it.
    co_await engine::Until(
        [controller] { return !controller || !controller->HasStartedMove() || controller->DestinationColumn; });
    if (controller) controller->ItemBankCount = Count;
}

engine::Routine NextMoveAction::PerformAction() {
    // Two waits are needed: CanMove may already hold for the current move, so the first wait lets
    // that one be made.
    co_await engine::Until([] { return !IsMoveAwaited(); });
    co_await engine::Until(&CanMove);
}

engine::Routine MovedAction::PerformAction() {
    const TutorialPhaseData* phase = TutorialSystem::Instance()->GetPhaseData(PhaseID);
    // For an unknown PhaseID, only the move can end the wait.
    co_await engine::Until([phase] { return !IsMoveAwaited() || (phase && phase->Complete); });
}

}  // namespace game
