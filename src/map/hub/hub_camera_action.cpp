/*
 * Holds the conversation until the camera's move has ended. A name that matches no building is
 * read as Invalid, and then, or without a HubController, the action ends at once.
 */
#include "map/hub/hub_camera_action.h"

#include "map/hub/hub_controller.h"

namespace game {

STATEMENT_ACTIONS(HubCameraAction)

HubCameraAction::HubCameraAction(StatementBase* statement, std::string_view type)
    : StatementActionBase(statement),
      Type(engine::ParseEnum(ActionUtilities::ActionStringToString(type, ""), BuildingType::Invalid)) {}

engine::Routine HubCameraAction::PerformAction() {
    if (Type != BuildingType::Invalid && !HubController::IsNull())
        co_await HubController::Instance()->FocusCameraOnBuilding(Type, 1);
}

}  // namespace game
