#pragma once
// Where a side path leaves the main one, on a point of that: a swipe against its direction takes the player there, as
// if he pulled it nearer. And links, which lead from the end of one path to another.

#include "engine/anim/animator.h"
#include "map/path/path_controller.h"

namespace game {

class DirectionalPathSelector final : public engine::Component {
public:
    engine::Ref<Spline> BranchSpline;
    float DotProductThreshold = 0.5f;     // how well the swipe must go along the branch
    float BranchActivationSpeed = 1;      // the follower is no faster
    float BranchActivationProximity = 5;  // and that near, along the path
    engine::Ref<engine::Animator> PathPulseAnimator;
    engine::Vec3 BranchVectorWorldSpace;  // from the start of the branch to its end, of length 1

    float AbsoluteDistance() const;  // along the main path; -1 at its very start, and off it

    // Works out the vector, where the scene doesn't say it.
    void CalculateBranchVector();
    void OnStart() override;

    DESCRIBE(DirectionalPathSelector, base(engine::Component),
             fields(BranchSpline, DotProductThreshold, BranchActivationSpeed, BranchActivationProximity,
                    PathPulseAnimator, BranchVectorWorldSpace))
};

class PathLink final : public engine::Component {
public:
    engine::Ref<PathController> TargetPath;
    SplineFollower::Direction ExitDirection = SplineFollower::Direction::Forward;
    int ExitNodeIndex = 0;  // the point at which its own path is left
    engine::Ref<PathController> OwningPath;

    void OnStart() override;

    DESCRIBE(PathLink, base(engine::Component), fields(TargetPath, ExitDirection, ExitNodeIndex))

private:
    void OnControlPointReached(const ControlPointReachedArgs& args);
};

}  // namespace game
