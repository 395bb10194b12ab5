/*
 * Parses the path index once, on construction, and hands it to the map camera when the action is
 * performed.
 */
#include "map/path/change_path_action.h"

#include "engine/base/text.h"
#include "map/camera/map_camera_controller.h"

namespace game {

STATEMENT_ACTIONS(ChangePathAction)

ChangePathAction::ChangePathAction(StatementBase* statement, std::string_view targetPath)
    : StatementActionBase(statement),
      tp(engine::ParseNumber<int>(ActionUtilities::ActionStringToString(targetPath, "")).value_or(-1)) {}

engine::Routine ChangePathAction::PerformAction() {
    // Text that is no number gave -1, which leaves the camera alone.
    if (tp != -1 && !MapCameraController::IsNull()) MapCameraController::Instance()->SetActivePath(tp, false);
    co_return;
}

}  // namespace game
