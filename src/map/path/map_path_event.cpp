/*
 * Lets points of a side path pause it or lead away from it. The waiting event sets PauseMovement,
 * which the path turns into speed 0, and its state keeps later passes from stopping again until
 * Reset.
 */
#include "map/path/map_path_event.h"

#include "map/camera/map_camera_controller.h"
#include "map/path/automated_path_controller.h"

namespace game {

REGISTER(MapPathEvent, MapPathEndPointEvent, MapPathWaitForAnimCompleteEvent)

void MapPathEndPointEvent::DoEvent(AutomatedPath* path) {
    if (CurrentState == EventState::Inactive && path && path->MotionDirection == SplineFollower::Direction::Backward &&
        !MapCameraController::IsNull())
        MapCameraController::Instance()->SetActivePath(TargetPathID, false);
}

void MapPathWaitForAnimCompleteEvent::DoEvent(AutomatedPath* path) {
    if (CurrentState != EventState::Inactive || !path) return;
    path->PauseMovement = true;
    CurrentState = EventState::Waiting;
    if (AutoPlayOnArrival && AutoPlayAnimator) AutoPlayAnimator->Trigger("Touch");
}

void MapPathWaitForAnimCompleteEvent::EventComplete(AutomatedPath* path) {
    // A call before the follower has arrived changes nothing, so the event still stops it later.
    if (CurrentState != EventState::Waiting || !path) return;
    path->PauseMovement = false;
    CurrentState = EventState::Complete;
}

}  // namespace game
