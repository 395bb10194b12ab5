/*
 * Runs the life of a path: sets it up, updates it every frame while it is active, and reports the
 * points that its follower reaches. EnterPath lets the subclass prepare and then starts Run, which
 * calls UpdatePath until LeavePath clears IsActive. Requests for a node go through one replaceable
 * task, and a point on another path is handed to the camera controller.
 */
#include "map/path/path_controller.h"

#include "map/camera/map_camera_controller.h"
#include "map/node.h"
#include "map/path/map_path_event.h"
#include "map/path/path_manager.h"
#include "map/path/scrollable_path_controller.h"

namespace game {

Node* NodeAt(const SplinePoint& point) {
    // Looks at direct children and takes the first node found.
    for (const engine::Object* child : point.GetObject()->Children())
        if (Node* node = child->Get<Node>()) return node;
    return nullptr;
}

void PathController::Initialise() {
    // A second run would subscribe to the gesture twice.
    if (Initialised) return;
    if (PathManager::Instance()->ScrollGesture)
        PathManager::Instance()->ScrollGesture->Changed.Add(this, &PathController::ScrollGestureUpdate);
    for (size_t i = 0; i < PathEvents.size(); ++i)
        if (PathEvents[i]) PathEvents[i]->PathEventID = int(i);
    if (!CameraController) CameraController = MapCameraController::Instance();
}

void PathController::ScrollGestureUpdate(const engine::Gesture& gesture) {
    CurrentSwipeState = gesture.State();
}

void PathController::EnterPath(bool snapCamera) {
    EnterPathInternal(snapCamera);
    // Entering an active path again repeats the preparation above, but keeps the running task.
    if (IsActive) return;
    running_.Stop();  // the previous task may still be waiting for the next frame
    running_ = Start(Run());
}

engine::Routine PathController::Run() {
    for (IsActive = true; IsActive; co_await engine::NextFrame()) UpdatePath();
}

void PathController::LeavePath() {
    IsActive = false;
    if (Follower) Follower->SetSpeed(0);
    LeavePathInternal();
}

void PathController::ScrollToNode(engine::Ref<Node> node, bool tryInstantScroll, bool stopOnFirstNode,
                                  Callback onScrollComplete) {
    // A new request replaces the old one, whose remaining steps, including a pending callback,
    // don't run.
    if (ScrollToNodeRoutine) ScrollToNodeRoutine->Stop();
    ScrollToNodeRoutine =
        Start(ScrollToNodeInternal(node, tryInstantScroll, stopOnFirstNode, std::move(onScrollComplete)));
}

engine::Routine PathController::ScrollToNodeInternal(engine::Ref<Node>, bool, bool, Callback) {
    co_await engine::NextFrame();
}

void PathController::OnControlPointReached(SplinePoint* controlPoint, bool isEnteringPath) {
    // The same point twice in a row counts once, for example when the follower turns back just
    // after it.
    if (!controlPoint || controlPoint == LastNodeReached) return;
    LastNodeReached = controlPoint;
    // A listener may destroy this path, so it is checked before the second event.
    const engine::Ref<PathController> self = this;
    ControlPointReachedEvent.Raise({controlPoint->Index, isEnteringPath});
    if (Node* node = self ? NodeAt(*controlPoint) : nullptr) NodeReachedEvent.Raise({node});
}

void PathController::SetReturnParameters() {
    auto* main = dynamic_cast<ScrollablePathController*>(PathManager::Instance()->GetPathController(0));
    if (!main || main == this || !Spline || !Spline->IsInitialised()) return;
    main->WaitAt(Spline->Points().front()->GetObject()->Position());
}

bool PathController::GoToOtherPathOf(const SplinePoint& point, bool snapCamera) {
    const PathController* active = CameraController ? CameraController->ActivePathController.Get() : nullptr;
    // Also false if no path is active, so callers can't take false as proof that the point is on
    // this path.
    if (!active || point.Owner() == active->Spline) return false;
    for (const engine::Ref<PathController>& path : PathManager::Instance()->PathControllers)
        if (path && path->Spline == point.Owner()) {
            CameraController->SetActivePath(path, snapCamera);
            return true;
        }
    return false;
}

void PathController::OnDestroy() {
    NodeReachedEvent.Clear();
    ControlPointReachedEvent.Clear();
}

}  // namespace game
