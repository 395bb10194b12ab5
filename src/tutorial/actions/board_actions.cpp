#include "tutorial/actions/board_actions.h"

#include "board/system/drop_collection_system.h"
#include "board/system/drop_controller.h"

namespace game {

STATEMENT_ACTIONS(CarryAction)

engine::Routine CarryAction::PerformAction() {
    const DropCollectionSystem* board = DropCollectionSystem::TypedInstance();
    const engine::Ref<DropController> controller = board ? board->Controller() : nullptr;
    co_await engine::Until(
        [controller] { return !controller || !controller->HasStartedMove() || controller->DestinationColumn; });
    if (controller) controller->ItemBankCount = Count;
}

}  // namespace game
