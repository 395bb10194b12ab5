#pragma once
// The main path of a chapter. After a drag, the camera keeps moving along it, slows down, and stops at a node. Near a
// branch, a swipe can lead to the side path instead. Code can also scroll to a node, in step with the footprints if
// that node opens.

#include "map/path/path_controller.h"

namespace game {

class DirectionalPathSelector;

class ScrollablePathController final : public PathController {
public:
    enum class MovementState { Idle, Scrolling, Coasting };

    // ---- Set in the scene ----
    // Selector i leads to path i + 1. Set in the scene, or else those on the points where the side paths begin.
    std::vector<engine::Ref<DirectionalPathSelector>> BranchSelectors;
    int CurrentProgressIndex = 0;  // index of the point that code has last sent the camera to
    float DragSpeedRatio = 0.2f;   // the speed is multiplied by this while the player drags
    float Sensitivity = 0.2f;      // DragVelocity in relation to the speed of the finger
    float CoastingDelay = 3;       // seconds of scrolling before it speeds up
    float ScrollingVelocityBrake = 16, CoastingVelocityBrake = 8;
    float ScrollingSpeed = -3000, CoastingSpeed = -3600;
    float MaxSpeed = 0.03f;
    float BranchSwipeMagnitudeThreshold = 5;
    float RecenterDistanceThreshold = 70;  // beyond this distance, the camera jumps while a curtain hides the map
    float SnapSpeedThreshold = 0.025f;     // below this speed, the follower is pulled to TargetControlPoint
    float NodeReachedThreshold = 0.85f;
    int PreviousSpeedSamples = 10;

    // ---- Current state ----
    engine::Ref<SplinePoint> TargetControlPoint;  // where the scrolling will stop
    engine::Ref<SplinePoint> CurrentProgressionControlPoint;
    MovementState CurrentMovementState = MovementState::Idle;
    bool IsRecentering = false;
    int NextBranchSelectorIndex = 0;  // the nearest branch
    float DistanceToNextBranch = 0, BranchDotProduct = 0, DragMagnitude = 0;
    float VerticalVelocity = 0;  // along the path; forwards is negative, as the finger pulls the other way
    float AverageSpeed = 0;
    bool IsMoving() const { return AverageSpeed != 0; }

    void RecenterToProgression();
    void MoveSplineControllerToProgressionPosition(float distance, bool instant);
    void IncrementProgression(int count) { SetProgression(CurrentProgressIndex + count); }
    void DecrementProgression(int count) { SetProgression(CurrentProgressIndex - count); }
    void WaitAt(engine::Vec3 place);  // moves to the point nearest to that place, ready for the return from a side path

    void Initialise() override;
    void ScrollGestureUpdate(const engine::Gesture& gesture) override;
    void Wheel(float steps);  // scrolls like a swipe
    void EnterPath(bool snapCamera) override;
    void UpdatePath() override;
    void HubView(bool enabled) override;

protected:
    void LeavePathInternal() override;
    engine::Routine ScrollToNodeInternal(engine::Ref<Node> node, bool tryInstantScroll, bool stopOnFirstNode,
                                         Callback onScrollComplete) override;

private:
    void TakeOver();
    void FindBranches();
    void SetProgression(int index);
    SplinePoint* GetNextNode(bool forward, SplinePoint* from = nullptr);
    void MeasureSpeed();
    void UpdateMovementState();
    void Scroll();
    engine::Routine BeginCoasting();
    void UpdateVelocity();
    void UpdateBranches();
    void CalculateClosestControlPoints();
    void DriveFollower();
    engine::Routine JumpToProgression();
    engine::Routine WalkTo(engine::Ref<Node> node, int index);
    void Pulse(bool on);

    std::vector<engine::Ref<SplinePoint>> ControlPoints;
    std::vector<float> PreviousSpeedList;
    int PreviousSpeedIndex = 0;
    SplineFollower::Direction PreviousMovementDir = SplineFollower::Direction::Forward;
    float InputSpeed = 3000, VelocityBrake = 16;
    float DistToIndex = 0, DistToNextIndex = 0;
    engine::TaskHandle BeginCoastingRoutine;

    DESCRIBE(ScrollablePathController, base(PathController),
             fields(CurrentProgressIndex, DragSpeedRatio, Sensitivity, CoastingDelay, ScrollingVelocityBrake,
                    CoastingVelocityBrake, ScrollingSpeed, CoastingSpeed, MaxSpeed, BranchSwipeMagnitudeThreshold,
                    RecenterDistanceThreshold, SnapSpeedThreshold, NodeReachedThreshold, PreviousSpeedSamples),
             optional(BranchSelectors))
};

}  // namespace game
