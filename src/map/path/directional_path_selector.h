#pragma once
// Marks a point of the main path at which a side path branches off. The player can enter the side path with a swipe
// against its direction, as if pulling it closer. PathLink leads from a point of one path to another path.

#include "engine/anim/animator.h"
#include "map/path/path_controller.h"

namespace game {

class DirectionalPathSelector final : public engine::Component {
public:
    engine::Ref<Spline> BranchSpline;
    float DotProductThreshold = 0.5f;     // how exactly the swipe must go against the branch; 1: exactly
    float BranchActivationSpeed = 1;      // the swipe only works while the follower isn't faster than this
    float BranchActivationProximity = 5;  // the follower must be within this distance of the point, along the path
    engine::Ref<engine::Animator> PathPulseAnimator;
    engine::Vec3 BranchVectorWorldSpace;  // from the start of the branch to its end, of length 1

    float AbsoluteDistance() const;  // position on the main path; -1 at its very start, or if this isn't on a path

    // Sets BranchVectorWorldSpace from the branch, and ReturnSwipeVector of the side path.
    void CalculateBranchVector();
    void OnStart() override;

    DESCRIBE(DirectionalPathSelector, base(engine::Component),
             fields(DotProductThreshold, BranchActivationSpeed, BranchActivationProximity, BranchVectorWorldSpace),
             optional(BranchSpline, PathPulseAnimator))
};

class PathLink final : public engine::Component {
public:
    engine::Ref<PathController> TargetPath;
    SplineFollower::Direction ExitDirection = SplineFollower::Direction::Forward;
    int ExitNodeIndex = 0;  // index of the point at which this path is left
    engine::Ref<PathController> OwningPath;

    void OnStart() override;

    DESCRIBE(PathLink, base(engine::Component), fields(TargetPath, ExitDirection, ExitNodeIndex))

private:
    void OnControlPointReached(const ControlPointReachedArgs& args);
};

}  // namespace game
