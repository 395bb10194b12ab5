/*
 * Moves the follower of a side path at a set speed and turns it back when the player swipes or
 * uses the wheel. Input and events don't steer the follower themselves: they set MotionDirection
 * or PauseMovement, and UpdatePath applies both once per frame. When the follower passes a control
 * point, OnPassed runs the events on that point, which can stop the movement or switch to another
 * path. Initialise has to run first, because it connects the follower to the spline and to
 * OnPassed.
 */
#include "map/path/automated_path_controller.h"

#include "core/input_gate.h"
#include "engine/core/clock.h"
#include "engine/platform/device.h"
#include "engine/ui/wheel.h"
#include "map/camera/map_camera_controller.h"
#include "map/node.h"
#include "map/path/map_path_event.h"
#include "map/path/scrollable_path_controller.h"
#include "navigation/state_manager.h"

namespace game {

using engine::GestureState;
using Direction = SplineFollower::Direction;

REGISTER(AutomatedPathController, AutomatedSwipablePathController)

// ---- Both kinds ----

void AutomatedPath::ListenToFollower() {
    Follower->Spline = Spline;
    // Without this, a repeated call would register OnPassed twice and run the events of a point
    // twice.
    Follower->ControlPointPassed.RemoveAll(this);
    Follower->ControlPointPassed.Add(this, [this](SplinePoint* point) { OnPassed(point); });
}

void AutomatedPath::Begin() {
    Follower->SetFraction(0);
    Follower->SetSpeed(AutoScrollSpeed);
    Follower->MovementDirection = Direction::Forward;
}

// While paused, the follower keeps its old direction. A turn requested meanwhile stays in
// MotionDirection and takes effect when the pause ends.
void AutomatedPath::UpdatePath() {
    Follower->SetSpeed(PauseMovement ? 0 : AutoScrollSpeed);
    if (!PauseMovement) Follower->MovementDirection = MotionDirection;
}

void AutomatedPath::End() {
    Follower->SetFraction(0);
    Follower->SetSpeed(0);
    // Begin doesn't reset this, so without it the next visit would start backwards after a return.
    MotionDirection = Direction::Forward;
}

void AutomatedPath::OnPassed(SplinePoint* point) {
    const std::vector<MapPathEvent*> events = point->GetObject()->GetAll<MapPathEvent>();
    for (MapPathEvent* event : events) event->DoEvent(this);
}

// ---- AutomatedPathController ----

void AutomatedPathController::Initialise() {
    ListenToFollower();
    Initialised = true;
}

// ---- AutomatedSwipablePathController ----

void AutomatedSwipablePathController::CalculateFallbackSwipeVector() {
    // Points from the end to the start: a path from (0, 0, 0) to (0, 0, 10) gives (0, 0, -1).
    if (Spline && Spline->IsInitialised())
        ReturnSwipeVector = Normalized(Spline->AtFraction(0) - Spline->AtFraction(1));
}

void AutomatedSwipablePathController::Initialise() {
    // Has to come before Initialised is set, since the base method returns at once when it is.
    AutomatedPath::Initialise();
    ListenToFollower();
    if (ReturnSwipeVector == engine::Vec3()) CalculateFallbackSwipeVector();
    engine::WheelOverScene().Add(this, &AutomatedSwipablePathController::Wheel);
    Initialised = true;
}

// Both directions of the wheel lead back, because the camera moves forwards on its own.
void AutomatedSwipablePathController::Wheel(float) {
    const bool counts = AllowUpdate && AllowInput && StateManager::IsState<State::Map>();
    if (IsActive && counts) MotionDirection = Direction::Backward;
}

void AutomatedSwipablePathController::EnterPathInternal(bool snapCamera) {
    LastNodeReached = nullptr;
    // If the scene has turned input off, no block starts, because its end would turn input on.
    if (AllowInput) Start(BlockInput());
    if (PathFlashAnimator) PathFlashAnimator->Trigger("Flash");
    Begin();
    SetReturnParameters();
}

// Ignores input for a second. Otherwise the swipe that led to this path would lead back at once.
engine::Routine AutomatedSwipablePathController::BlockInput() {
    AllowInput = false;
    co_await engine::Seconds(1);
    DragVelocity = {};  // forgets a swipe that came too early
    AllowInput = true;
}

void AutomatedSwipablePathController::LeavePathInternal() {
    End();
    DragVelocity = {};
}

void AutomatedSwipablePathController::HubView(bool enabled) {
    AllowUpdate = !enabled;
    if (!enabled) return;
    DragVelocity = {};
    // Stays 0 because UpdatePath returns early while AllowUpdate is false. Afterwards UpdatePath
    // sets the speed again.
    Follower->SetSpeed(0);
}

void AutomatedSwipablePathController::ScrollGestureUpdate(const engine::Gesture& gesture) {
    if (!engine::EventSystem::Current() || !IsActive) {
        DragVelocity = {};
        return;
    }
    CurrentSwipeState = gesture.State();
    if (gesture.State() == GestureState::Began) DragVelocity = {};
    // Smooths the velocity: with a delta of 1/64 s the factor is 0.5, so half of the gap to the
    // new value closes.
    if (gesture.State() == GestureState::Executing && EventSystemSingleton::PermitDrag())
        DragVelocity = engine::Lerp(DragVelocity, gesture.Velocity() / engine::Device().screen_size.y,
                                    engine::Clock::Delta() * 32);
}

void AutomatedSwipablePathController::UpdatePath() {
    if (!AllowUpdate) return;
    AutomatedPath::UpdatePath();
    const engine::Camera* camera = CameraController ? CameraController->Camera.Get() : nullptr;
    if (!AllowInput || !camera || engine::Clock::Delta() <= 0) return;
    const engine::Vec3 start = Spline->AtFraction(0);
    const engine::Vec3 back =
        Normalized(camera->WorldToScreen(start + ReturnSwipeVector) - camera->WorldToScreen(start));
    // The swipe must run against the way back as seen on the screen. If that is (0, 1), a swipe
    // along (0, -1) gives 1, and one 60 degrees off gives 0.5, which is below the default
    // threshold of 0.7.
    ReturnDotProduct = Dot(-back.XY(), Normalized(DragVelocity));
    DragMagnitude = Length(DragVelocity) / engine::Clock::Delta();
    // The base update has already run, so the turn reaches the follower in the next frame.
    if (DragMagnitude > 0 && ReturnDotProduct >= DotProductThreshold && DragMagnitude >= BranchSwipeMagnitudeThreshold)
        MotionDirection = Direction::Backward;
}

void AutomatedSwipablePathController::OnPassed(SplinePoint* point) {
    const engine::Ref<SplinePoint> passed = point;
    AutomatedPath::OnPassed(point);
    OnControlPointReached(passed, false);
}

engine::Routine AutomatedSwipablePathController::ScrollToNodeInternal(engine::Ref<Node> node, bool, bool,
                                                                      Callback onScrollComplete) {
    co_await engine::Until([this] { return Spline->IsInitialised(); });
    auto* point = node ? node->GetObject()->Parent()->Get<SplinePoint>() : nullptr;
    if (!point) co_return;
    // False if the node is on this path: nothing scrolls, and the callback runs at once.
    if (!GoToOtherPathOf(*point, false)) {
        if (onScrollComplete) onScrollComplete();
        co_return;
    }
    // Read again after the switch, so this is the new path, which takes over the scrolling.
    if (auto* path = dynamic_cast<ScrollablePathController*>(CameraController->ActivePathController.Get()))
        path->TargetControlPoint = point;
}

}  // namespace game
