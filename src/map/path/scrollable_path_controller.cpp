/*
 * Turns drags, wheel steps and requests from code into movement of a follower along the main
 * spline, and picks the point where it stops. Input sets DragVelocity; in each frame UpdatePath
 * derives VerticalVelocity from it, chooses TargetControlPoint and gives the follower its speed.
 * Code sets CurrentProgressionControlPoint instead, to which the follower scrolls or jumps, and
 * IsRecentering protects that target until it is nearly reached or the player takes over.
 * Initialise has to run first, as it fills the lists that the other methods index.
 */
#include "map/path/scrollable_path_controller.h"

#include <algorithm>
#include <numeric>

#include "core/input_gate.h"
#include "engine/core/clock.h"
#include "engine/platform/device.h"
#include "engine/ui/wheel.h"
#include "map/camera/camera_metadata.h"
#include "map/camera/map_camera_controller.h"
#include "map/fx/footprint_controller.h"
#include "map/fx/map_progression_zone.h"
#include "map/node.h"
#include "map/path/directional_path_selector.h"
#include "map/path/map_path_event.h"
#include "map/path/path_manager.h"
#include "navigation/screen_transition.h"
#include "navigation/state_manager.h"
#include "start/game_base_loader.h"

namespace game {

using engine::GestureState;
using engine::Lerp;
using engine::Vec2;
using engine::Vec3;
using engine::Clock::Delta;
using Direction = SplineFollower::Direction;

REGISTER(ScrollablePathController)

namespace {

bool IsSnapPoint(const SplinePoint& point) {
    const auto* look = point.Get<CameraMetadata>();
    return look && look->Params.SnapCamera;
}

}  // namespace

void ScrollablePathController::Initialise() {
    // Holds at least one sample, because MeasureSpeed divides by the size and takes an index
    // modulo it.
    PreviousSpeedList.assign(size_t(std::max(PreviousSpeedSamples, 1)), 0.0f);
    PathController::Initialise();
    Follower->Spline = Spline;
    ControlPoints.assign(Spline->Points().begin(), Spline->Points().end());
    FindBranches();
    CurrentProgressIndex = std::clamp(CurrentProgressIndex, 0, int(ControlPoints.size()) - 1);
    TargetControlPoint = CurrentProgressionControlPoint = ControlPoints[size_t(CurrentProgressIndex)];
    RecenterToProgression();
    OnControlPointReached(TargetControlPoint, false);
    engine::WheelOverScene().Add(this, &ScrollablePathController::Wheel);
    // Set last, because UpdatePath and ScrollToNodeInternal hold back until then.
    Initialised = true;
}

// Path 0 is the main path, so selector i belongs to path i + 1. Without selectors from the scene,
// takes the control point closest to the start of each side path. If that has no selector, a null
// entry keeps the later indexes right.
void ScrollablePathController::FindBranches() {
    if (BranchSelectors.empty())
        for (int i = 1; const PathController* branch = PathManager::Instance()->GetPathController(i); ++i) {
            const Vec3 start = branch->Spline->AtFraction(0);
            const auto fork = std::ranges::min_element(
                ControlPoints, {}, [&](const auto& point) { return Distance(point->GetObject()->Position(), start); });
            BranchSelectors.emplace_back((*fork)->Get<DirectionalPathSelector>());
        }
    for (size_t i = 0; i < BranchSelectors.size(); ++i) {
        const PathController* branch = PathManager::Instance()->GetPathController(int(i) + 1);
        if (!BranchSelectors[i] || BranchSelectors[i]->BranchSpline || !branch) continue;
        BranchSelectors[i]->BranchSpline = branch->Spline;
        BranchSelectors[i]->CalculateBranchVector();
    }
}

// ---- Input ----

void ScrollablePathController::ScrollGestureUpdate(const engine::Gesture& gesture) {
    const bool is_drag = gesture.State() == GestureState::Began || gesture.State() == GestureState::Executing;
    if (is_drag && (!EventSystemSingleton::PermitDrag() || !IsActive)) return;  // the end of a drag always counts
    // If the end of a drag were dropped too, this could stay Executing, and UpdateVelocity would
    // go on treating the path as dragged.
    CurrentSwipeState = gesture.State();
    // Measures a swipe by its share of the screen: a velocity of 1000 on a height of 2000 gives
    // 0.5, times a Sensitivity of 0.2 is 0.1. The last value outlives the swipe and fades in
    // UpdateVelocity.
    if (gesture.State() == GestureState::Executing)
        DragVelocity = gesture.Velocity() / engine::Device().screen_size.y * Sensitivity;
    if (gesture.State() == GestureState::Began) TakeOver();
}

void ScrollablePathController::Wheel(float steps) {
    constexpr float kVelocityPerStep = 0.2f;
    if (!IsActive || !AllowUpdate || !StateManager::IsState<State::Map>()) return;
    TakeOver();
    DragVelocity = {0, -kVelocityPerStep * steps};
}

// Stops any scroll to a node, because the player has taken control.
void ScrollablePathController::TakeOver() {
    IsRecentering = false;
    if (ScrollToNodeRoutine) ScrollToNodeRoutine->Stop();
    ScrollToNodeRoutine.reset();
}

// ---- Every frame ----

void ScrollablePathController::UpdatePath() {
    if (!AllowUpdate || !Initialised) return;
    // The state sets InputSpeed and VelocityBrake for the steps below, and the sign of the new
    // VerticalVelocity decides the target. An inactive path is still measured, so it can return to
    // Idle.
    MeasureSpeed();
    UpdateMovementState();
    if (IsActive) UpdateVelocity();
    if (!BranchSelectors.empty()) UpdateBranches();
    CalculateClosestControlPoints();
    if (IsActive && VerticalVelocity != 0) DriveFollower();
}

// Keeps the last speeds in a ring. The sum is built anew each time, so after ten frames at rest,
// with ten samples, it is exactly 0, which IsMoving and UpdateMovementState test for.
void ScrollablePathController::MeasureSpeed() {
    PreviousSpeedList[size_t(PreviousSpeedIndex)] = Follower->Speed();
    PreviousSpeedIndex = (PreviousSpeedIndex + 1) % int(PreviousSpeedList.size());
    AverageSpeed =
        std::accumulate(PreviousSpeedList.begin(), PreviousSpeedList.end(), 0.0f) / float(PreviousSpeedList.size());
}

// A stop leads back to Idle and cancels the wait for coasting. A turn matters only while Coasting;
// during Scrolling the delay runs on.
void ScrollablePathController::UpdateMovementState() {
    const bool turned = Follower->MovementDirection != PreviousMovementDir;
    if (CurrentMovementState == MovementState::Idle) {
        if (AverageSpeed != 0) Scroll();
    } else if (AverageSpeed == 0) {
        CurrentMovementState = MovementState::Idle;
        BeginCoastingRoutine.Stop();
    } else if (CurrentMovementState == MovementState::Coasting && turned) {
        Scroll();
    }
    PreviousMovementDir = Follower->MovementDirection;
}

void ScrollablePathController::Scroll() {
    CurrentMovementState = MovementState::Scrolling;
    InputSpeed = ScrollingSpeed;
    VelocityBrake = ScrollingVelocityBrake;
    if (!BeginCoastingRoutine) BeginCoastingRoutine = Start(BeginCoasting());
}

// Scrolling gets faster after a while, until it stops or turns round.
engine::Routine ScrollablePathController::BeginCoasting() {
    co_await engine::Seconds(CoastingDelay);
    CurrentMovementState = MovementState::Coasting;
    InputSpeed = CoastingSpeed;
    VelocityBrake = CoastingVelocityBrake;
}

void ScrollablePathController::UpdateVelocity() {
    // At 60 frames a second, a brake of 16 takes 16 / 60, about 27 %, off the drag velocity per
    // frame, and a brake of 8 about 13 %.
    DragVelocity = Lerp(DragVelocity, Vec2(), VelocityBrake * Delta());

    // Measures the drag along a direction half-way between straight up and that of the path on the screen.
    const engine::Camera* camera = CameraController ? CameraController->Camera.Get() : nullptr;
    Vec2 tangent{0, 1};
    if (camera) tangent = Normalized((camera->GetObject()->Rotation().Inverse() * Follower->Forward()).XY());
    // Forward() already points backwards when the follower does. Turning it round again gives the
    // path's own direction, so the sign of VerticalVelocity keeps its meaning.
    if (Follower->MovementDirection == Direction::Backward) tangent = -tangent;
    // For a path that runs to the right on the screen, the direction is about (0.71, 0.71), so
    // vertical and horizontal drags both count.
    VerticalVelocity = std::clamp(Dot(DragVelocity, Normalized(Lerp(Vec2{0, 1}, tangent, 0.5f))), -MaxSpeed, MaxSpeed);

    const float offset = TargetControlPoint ? Follower->Distance() - TargetControlPoint->Distance : 0;
    const bool dragged = CurrentSwipeState == GestureState::Executing;
    if (dragged) {
        VerticalVelocity *= DragSpeedRatio;
    } else if (std::abs(VerticalVelocity) < SnapSpeedThreshold && TargetControlPoint) {
        // The pull grows from 32 at the target to 128 at a distance of 10 or more. At 5 beyond the
        // target it is 80, and the velocity tends to 5 * 0.002 = 0.01, which leads back.
        const float pull = Lerp(32.0f, 128.0f, std::abs(std::clamp(offset * 0.1f, -1.0f, 1.0f)));
        VerticalVelocity = Lerp(VerticalVelocity, offset * 0.002f, Delta() * pull);
    } else {
        VerticalVelocity = Lerp(VerticalVelocity, 0.0f, Delta() * VelocityBrake);
    }
    // Needed again after the pull: 50 beyond the target, it aims at 0.1, above the default
    // MaxSpeed.
    VerticalVelocity = std::clamp(VerticalVelocity, -MaxSpeed, MaxSpeed);
    if (!dragged && TargetControlPoint && std::abs(offset) < NodeReachedThreshold) {
        // Puts the follower exactly on the point. VerticalVelocity isn't cleared, so while a swipe
        // is still fading, DriveFollower can set a new speed in the same frame and move on.
        Follower->SetDistance(TargetControlPoint->Distance);
        Follower->SetSpeed(0);
        OnControlPointReached(TargetControlPoint, false);
    }
}

void ScrollablePathController::DriveFollower() {
    float speed = VerticalVelocity * InputSpeed;
    if (ScrollToNodeRoutine) {
        // Limits the speed, because in a long frame the follower would move past the target.
        const float way = TargetControlPoint ? std::abs(TargetControlPoint->Distance - Follower->Distance()) : INFINITY;
        // With 2 left to go and a frame of 0.1 s, the speed is at most 20. The lower bound of
        // 0.001 avoids a division by zero.
        speed = std::min(UnlockNodeScrollSpeed, way / std::max(Delta(), 0.001f));
    }
    Follower->SetSpeed(speed);
    Follower->MovementDirection = VerticalVelocity > 0 ? Direction::Backward : Direction::Forward;
}

// ---- Branches ----

void ScrollablePathController::Pulse(bool on) {
    if (NextBranchSelectorIndex >= int(BranchSelectors.size())) return;
    const auto& selector = BranchSelectors[size_t(NextBranchSelectorIndex)];
    if (selector && selector->PathPulseAnimator) selector->PathPulseAnimator->SetBool("Pulse", on);
}

void ScrollablePathController::UpdateBranches() {
    // A null selector counts as infinitely far, so the result is null only if all are.
    const auto nearest = std::ranges::min_element(BranchSelectors, {}, [this](const auto& selector) {
        return selector ? std::abs(selector->AbsoluteDistance() - Follower->Distance()) : INFINITY;
    });
    if (!*nearest) return;
    if (const int index = int(nearest - BranchSelectors.begin()); index != NextBranchSelectorIndex) {
        // Has to come before the index changes, because Pulse acts on the current selector.
        Pulse(false);
        NextBranchSelectorIndex = index;
    }
    const DirectionalPathSelector& branch = **nearest;
    DistanceToNextBranch = branch.AbsoluteDistance() - Follower->Distance();
    const bool is_near = std::abs(DistanceToNextBranch) <= branch.BranchActivationProximity;
    Pulse(is_near);

    const engine::Camera* camera = CameraController ? CameraController->Camera.Get() : nullptr;
    if (!is_near || Follower->Speed() > branch.BranchActivationSpeed || !camera || Delta() <= 0) return;
    const Vec3 place = branch.GetObject()->Position();
    const Vec3 way =
        Normalized(camera->WorldToScreen(place + branch.BranchVectorWorldSpace) - camera->WorldToScreen(place));
    // The finger pulls the map, so the swipe goes against the branch: for a branch to the right,
    // way is (1, 0), and a swipe to the left, (-1, 0), gives 1.
    BranchDotProduct = Dot(-way.XY(), Normalized(DragVelocity));
    // A DragVelocity of 0.1 in a frame of 1/60 s gives 6, which passes the default threshold of 5.
    DragMagnitude = Length(DragVelocity) / Delta();
    const bool dragged = CurrentSwipeState == GestureState::Began || CurrentSwipeState == GestureState::Executing;
    if (dragged && DragMagnitude > 0 && BranchDotProduct >= branch.DotProductThreshold &&
        DragMagnitude >= BranchSwipeMagnitudeThreshold)
        CameraController->SetActivePath(NextBranchSelectorIndex + 1, false);
}

// ---- Choosing the point to stop at ----

void ScrollablePathController::CalculateClosestControlPoints() {
    const SplinePoint* here = Spline->SegmentAt(Follower->Distance());
    CurrentSplineIndex = here->Index;
    // MoveSplineControllerToProgressionPosition sets DragVelocity to zero, so the target that it
    // chose remains until there is new input.
    if (DragVelocity == Vec2()) return;
    SplinePoint* next = GetNextNode(true);
    DistToIndex = Follower->Distance() - here->Distance;
    DistToNextIndex = std::abs(Follower->Distance() - next->Distance);
    CurrentProgressionControlPoint = ControlPoints[size_t(CurrentProgressIndex)];
    // A function rather than a value, because GetNextNode(false) can move the follower. At 13
    // between snap points at 10 and 20, the distances are 3 and 7, so it goes back to 10.
    const auto nearest = [&] { return DistToIndex <= DistToNextIndex ? GetNextNode(false) : next; };

    const bool ended = CurrentSwipeState == GestureState::Ended;
    if (IsRecentering) {
        if (std::abs(CurrentProgressionControlPoint->Distance - Follower->Distance()) <= 0.5f) IsRecentering = false;
    } else if (ended && std::abs(VerticalVelocity) < 0.01f) {
        TargetControlPoint = nearest();
    } else if (VerticalVelocity < -0.005f) {
        TargetControlPoint = next;
    } else if (VerticalVelocity > 0.005f) {
        TargetControlPoint = GetNextNode(false);
    }
    if (!TargetControlPoint) TargetControlPoint = nearest();
}

// Returns the nearest point at which the camera may stop: with `forward` ahead of `from`, otherwise at `from` or behind
// it. If `from` is null, searches from the follower. If there is none ahead, returns the starting point. If there is
// none behind, moves the follower to the first one ahead of it, and returns that.
SplinePoint* ScrollablePathController::GetNextNode(bool forward, SplinePoint* from) {
    SplinePoint* start = from ? from : Spline->SegmentAt(Follower->Distance());
    if (!from) CurrentSplineIndex = start->Index;
    // Only the backward search accepts the starting point itself. Forwards, it would find the
    // point just reached and never get on.
    if (!forward && IsSnapPoint(*start)) return start;
    for (SplinePoint* point = start; (point = forward ? point->Next() : point->Previous());)
        if (IsSnapPoint(*point)) return point;
    if (forward) return start;
    // Searches from the follower, even if `from` was given. The forward search returns before this
    // line, so the recursion ends there.
    SplinePoint* next = GetNextNode(true);
    Follower->SetDistance(next->Distance);
    VerticalVelocity = 0;
    return next;
}

// ---- Going to a point that code has chosen ----

void ScrollablePathController::SetProgression(int index) {
    CurrentProgressIndex = std::clamp(index, 0, int(ControlPoints.size()) - 1);
    CurrentProgressionControlPoint = ControlPoints[size_t(CurrentProgressIndex)];
    RecenterToProgression();
}

void ScrollablePathController::RecenterToProgression() {
    const SplinePoint& point = *CurrentProgressionControlPoint;
    // Up to the threshold only the target changes, and the pull in UpdateVelocity brings the
    // follower there. The zone is revealed in both cases, without waiting for the jump to end.
    if (std::abs(point.Distance - Follower->Distance()) > RecenterDistanceThreshold) {
        Start(JumpToProgression());
    } else {
        IsRecentering = true;
        TargetControlPoint = CurrentProgressionControlPoint;
    }
    if (auto* zone = point.Get<MapProgressionZone>()) zone->Reveal();
}

engine::Routine ScrollablePathController::JumpToProgression() {
    const float distance = CurrentProgressionControlPoint->Distance;
    const bool is_seen = !GameBaseLoader::IsNull() && GameBaseLoader::Instance()->Loaded;
    if (is_seen) co_await ScreenTransition::Instance()->StartIntro();
    MoveSplineControllerToProgressionPosition(distance, true);
    if (is_seen) co_await ScreenTransition::Instance()->StartOutro();
}

void ScrollablePathController::MoveSplineControllerToProgressionPosition(float distance, bool instant) {
    IsRecentering = true;
    TargetControlPoint = CurrentProgressionControlPoint;
    // A point at distance 0 puts the follower at 0.5. That is within the default
    // NodeReachedThreshold of 0.85, so on an active path UpdateVelocity then moves it onto the
    // point. The inner std::max keeps the bounds in order on a very short spline.
    Follower->SetDistance(std::clamp(distance, 0.5f, std::max(Spline->Length(), 0.5f)));
    Follower->SetSpeed(0);
    VerticalVelocity = 0;
    DragVelocity = {};
    if (instant && CameraController) CameraController->CameraTransitioned();
}

void ScrollablePathController::WaitAt(Vec3 place) {
    if (ControlPoints.empty()) return;  // not initialised yet
    const float fraction = Spline->NearestFraction(place);
    const auto nearest = std::ranges::min_element(
        ControlPoints, {}, [&](const auto& point) { return std::abs(point->Fraction - fraction); });
    TargetControlPoint = CurrentProgressionControlPoint = *nearest;
    CurrentProgressIndex = CurrentSplineIndex = (*nearest)->Index;
    MoveSplineControllerToProgressionPosition((*nearest)->Distance, false);
}

// ---- Entering and leaving the path ----

void ScrollablePathController::EnterPath(bool snapCamera) {
    DragVelocity = {};
    LastNodeReached = nullptr;
    const float offset = TargetControlPoint ? Follower->Distance() - TargetControlPoint->Distance : 0;
    IsRecentering = CurrentProgressionControlPoint != TargetControlPoint && offset > NodeReachedThreshold;
    if (!IsRecentering) OnControlPointReached(TargetControlPoint, true);
    PathController::EnterPath(false);
    SetReturnParameters();
}

void ScrollablePathController::LeavePathInternal() {
    if (BranchSelectors.empty()) return;
    Pulse(false);
    DragVelocity = {};
    VerticalVelocity = 0;
    // DriveFollower doesn't run on an inactive path, but the follower moves by its last speed in
    // every LateUpdate.
    Follower->SetSpeed(0);
}

void ScrollablePathController::HubView(bool enabled) {
    // Makes UpdatePath return at once. The follower has its own LateUpdate and would move on, so
    // its speed is cleared too.
    AllowUpdate = !enabled;
    if (!enabled) return;
    DragVelocity = {};
    VerticalVelocity = 0;
    Follower->SetSpeed(0);
}

// ---- Scrolling to a node ----

namespace {

// Returns whether the footprints to an opening node are appearing now, or there are none to wait for.
bool HasTrailBegun(const engine::Ref<Node>& node) {
    // A null node counts as begun, so that no coroutine waits for it forever.
    return !node || !node->IsUnlockPending() || !node->FootPrintTrail || node->FootPrintTrail->PlayingTrail;
}

}  // namespace

engine::Routine ScrollablePathController::ScrollToNodeInternal(engine::Ref<Node> node, bool tryInstantScroll,
                                                               bool stopOnFirstNode, Callback onScrollComplete) {
    co_await engine::Until([this] { return Spline->IsInitialised() && Initialised; });
    SplinePoint* point = node ? node->GetObject()->Parent()->Get<SplinePoint>() : nullptr;
    if (point && point->Owner() != Spline) {
        GoToOtherPathOf(*point, true);
    } else if (point) {
        // If the node is opening, the camera first goes to the previous one, and then follows the footprints.
        const int index = point->Index;
        const bool opens = node->IsUnlockPending();
        // For an opening node at index 4 the camera goes to 3 or, if 3 has CameraMetadata without
        // SnapCamera, to a snap point before it. WalkTo then covers the rest. Index 0 has no point
        // before it, so no walk follows.
        if (opens && index >= 1) point = ControlPoints[size_t(index) - 1];
        if (const auto* look = point->Get<CameraMetadata>(); look && !look->Params.SnapCamera)
            point = GetNextNode(false, point);
        CurrentProgressionControlPoint = point;
        CurrentProgressIndex = point->Index;
        if (tryInstantScroll) {
            MoveSplineControllerToProgressionPosition(point->Distance, true);
        } else {
            RecenterToProgression();
            Follower->SetSpeed(0.5f);
        }
        const bool stays = tryInstantScroll && stopOnFirstNode;
        if (opens && !stays && index > CurrentProgressIndex) {
            // In front of an obstacle the camera can't get any closer, so the scroll counts as complete.
            co_await engine::Until([&] { return HasTrailBegun(node) || node->WaitsForPlayer(); });
            // Empties onScrollComplete, so the call at the end can't repeat it.
            if (node && node->WaitsForPlayer() && onScrollComplete) std::exchange(onScrollComplete, {})();
            if (node) co_await WalkTo(node, index);
        }
    }
    // Comes before the callback, because that may start a new scroll, whose handle a later reset
    // would drop.
    ScrollToNodeRoutine.reset();
    if (onScrollComplete) onScrollComplete();
}

namespace {

// Changes a speed while an instance exists.
struct Pace {
    Pace(float& speed, float now) : speed(speed), usual(std::exchange(speed, now)) {}
    // Also runs if the coroutine is destroyed half-way, so the changed speed doesn't outlast the
    // walk.
    ~Pace() { speed = usual; }
    Pace(const Pace&) = delete;
    float& speed;
    const float usual;
};

}  // namespace

// Goes to the node in step with the footprints.
engine::Routine ScrollablePathController::WalkTo(engine::Ref<Node> node, int index) {
    const engine::Ref<FootprintController> trail = node->FootPrintTrail;
    // The caller may have gone on only because the node waits for the player, with no footprints
    // yet.
    co_await engine::Until([&] { return HasTrailBegun(node); });
    const float from = CurrentProgressionControlPoint->Distance, seconds = trail ? trail->FadeInTime : 0.85f;
    CurrentProgressIndex = index;
    CurrentProgressionControlPoint = ControlPoints[size_t(index)];
    // A way of 17 in 0.85 s gives 20 a second, and DriveFollower keeps to this limit while
    // ScrollToNodeRoutine is set.
    const Pace pace(UnlockNodeScrollSpeed, std::abs(CurrentProgressionControlPoint->Distance - from) / seconds);
    RecenterToProgression();
    Follower->SetSpeed(UnlockNodeScrollSpeed);
    co_await engine::Seconds(seconds + 0.15f);
    Follower->SetSpeed(0);
}

}  // namespace game
