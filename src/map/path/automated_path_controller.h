#pragma once
// Side paths, on which the camera moves on its own, for example to a battle beside the main path.

#include "engine/anim/animator.h"
#include "map/path/path_controller.h"

namespace game {

// Base class of both kinds of side paths. Events at points of the path can stop the movement, or lead to another path.
class AutomatedPath : public PathController {
public:
    float AutoScrollSpeed = 10;  // units per second
    bool PauseMovement = false;
    SplineFollower::Direction MotionDirection = SplineFollower::Direction::Forward;  // away from the start, or back

    void UpdatePath() override;

protected:
    void Begin();
    void End();
    void ListenToFollower();
    virtual void OnPassed(SplinePoint* point);

private:
    DESCRIBE(AutomatedPath, base(PathController), fields(AutoScrollSpeed))
};

class AutomatedPathController final : public AutomatedPath {
public:
    void Initialise() override;

protected:
    void EnterPathInternal(bool snapCamera) override { Begin(); }
    void LeavePathInternal() override { End(); }

private:
    DESCRIBE(AutomatedPathController, base(AutomatedPath))
};

// A side path on which the player can turn back with a swipe or the wheel.
class AutomatedSwipablePathController final : public AutomatedPath {
public:
    // Direction of the way back. Calculated if the scene doesn't set it.
    // DirectionalPathSelector::CalculateBranchVector() also replaces a value from the scene.
    engine::Vec3 ReturnSwipeVector;
    engine::Ref<engine::Animator> PathFlashAnimator;
    bool AllowInput = true;
    float ReturnDotProduct = 0, DragMagnitude = 0;  // of the last swipe
    float BranchSwipeMagnitudeThreshold = 5;
    float DotProductThreshold = 0.7f;

    void CalculateFallbackSwipeVector();

    void Initialise() override;
    void ScrollGestureUpdate(const engine::Gesture& gesture) override;
    void UpdatePath() override;
    void HubView(bool enabled) override;

protected:
    void EnterPathInternal(bool snapCamera) override;
    void LeavePathInternal() override;
    engine::Routine ScrollToNodeInternal(engine::Ref<Node> node, bool tryInstantScroll, bool stopOnFirstNode,
                                         Callback onScrollComplete) override;
    void OnPassed(SplinePoint* point) override;

private:
    void Wheel(float steps);
    engine::Routine BlockInput();

    DESCRIBE(AutomatedSwipablePathController, base(AutomatedPath),
             fields(ReturnSwipeVector, AllowInput, BranchSwipeMagnitudeThreshold, DotProductThreshold),
             optional(PathFlashAnimator))
};

}  // namespace game
