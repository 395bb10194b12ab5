/*
 * Works out the world direction of a side path for the point where it branches off, and switches
 * the camera when a follower leaves through a chosen point. Both components do their setup in
 * OnStart, and PathLink then waits for the events of its path.
 */
#include "map/path/directional_path_selector.h"

#include "map/camera/map_camera_controller.h"
#include "map/path/automated_path_controller.h"

namespace game {

REGISTER(DirectionalPathSelector, PathLink)

float DirectionalPathSelector::AbsoluteDistance() const {
    const auto* point = Get<SplinePoint>();
    if (point && point->Owner()) point->Owner()->Points();  // calculates the distances
    return point && point->Distance != 0 ? point->Distance : -1;
}

void DirectionalPathSelector::CalculateBranchVector() {
    if (!BranchSpline) return;
    BranchVectorWorldSpace = Normalized(BranchSpline->AtFraction(1) - BranchSpline->AtFraction(0));
    // The side path may be on the object of the spline or on that of the animator, so both are
    // tried.
    for (const engine::Object* object :
         {BranchSpline->GetObject(), PathPulseAnimator ? PathPulseAnimator->GetObject() : nullptr})
        if (auto* path = object ? object->Get<AutomatedSwipablePathController>() : nullptr)
            path->CalculateFallbackSwipeVector();
}

void DirectionalPathSelector::OnStart() {
    if (BranchVectorWorldSpace == engine::Vec3()) CalculateBranchVector();
}

void PathLink::OnStart() {
    OwningPath = Get<PathController>();
    if (OwningPath) OwningPath->ControlPointReachedEvent.Add(this, &PathLink::OnControlPointReached);
}

void PathLink::OnControlPointReached(const ControlPointReachedArgs& args) {
    // With ExitNodeIndex 4 and Forward, reaching point 4 backwards, or while entering the path,
    // doesn't switch.
    const bool leaves = args.nodeIndex == ExitNodeIndex && !args.isEnteringPath &&
                        OwningPath->Follower->MovementDirection == ExitDirection;
    if (leaves && TargetPath) OwningPath->CameraController->SetActivePath(TargetPath, false);
}

}  // namespace game
