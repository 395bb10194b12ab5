#pragma once
// The base class of all paths on the map. Each is a spline with a follower that moves along it. The camera goes with
// the follower of the active path.
//
//   scrollable_path_controller.h    the main path, which the player drags
//   automated_path_controller.h     side paths, on which the camera moves on its own

#include <functional>
#include <optional>

#include "engine/ui/gesture.h"
#include "map/path/spline.h"

namespace game {

class MapCameraController;
class MapPathEvent;
class Node;

struct ControlPointReachedArgs {
    int nodeIndex = 0;  // SplinePoint::Index of the point
    bool isEnteringPath = false;
};
struct NodeReachedArgs {
    engine::Ref<Node> node;
};

class PathController : public engine::Component {
public:
    engine::Event<const NodeReachedArgs&> NodeReachedEvent;
    engine::Event<const ControlPointReachedArgs&> ControlPointReachedEvent;

    // ---- Set in the scene ----
    engine::Ref<game::Spline> Spline;
    engine::Ref<SplineFollower> Follower;
    engine::Ref<engine::Object> CameraPositionTarget;  // what the camera follows on a side path; null: the follower
    engine::Ref<MapCameraController> CameraController;
    std::vector<engine::Ref<MapPathEvent>> PathEvents;
    float UnlockNodeScrollSpeed = 3;  // of the follower, when code scrolls to a node

    // ---- Current state ----
    bool IsActive = false;    // the camera is on this path
    bool AllowUpdate = true;  // if false, the path no longer steers its follower; AutomatedPathController ignores it
    bool Initialised = false;
    int CurrentSplineIndex = 0;  // of the segment that the follower is in; only the main path sets it
    engine::GestureState CurrentSwipeState = engine::GestureState::Possible;
    engine::Vec2 DragVelocity;  // screen heights per second; on the main path times Sensitivity
    engine::Ref<SplinePoint> LastNodeReached;
    // The task that scrolls to a requested node. While this is set, the follower of the main path moves at
    // UnlockNodeScrollSpeed at most. The main path resets it when the task ends. If the task ends before ScrollToNode
    // returns, it can stay set until the player moves the map.
    std::optional<engine::TaskHandle> ScrollToNodeRoutine;

    virtual void Initialise();
    virtual void ScrollGestureUpdate(const engine::Gesture& gesture);
    virtual void EnterPath(bool snapCamera);
    virtual void LeavePath();
    virtual void UpdatePath() {}           // called every frame while the path is active
    virtual void HubView(bool enabled) {}  // the path stands still while enabled; AutomatedPathController ignores it
    using Callback = std::function<void()>;
    // Goes to a node, at once or by scrolling. Calls `onScrollComplete` as soon as the scroll has begun, or, for a node
    // that is opening, when the camera arrives there or an obstacle stops it. Doesn't call `onScrollComplete` if the
    // player or another call takes over, or if a side path has to be left. AutomatedPathController does nothing.
    void ScrollToNode(engine::Ref<Node> node, bool tryInstantScroll, bool stopOnFirstNode, Callback onScrollComplete);

    void OnControlPointReached(SplinePoint* controlPoint, bool isEnteringPath);
    engine::Object* Target() const { return CameraPositionTarget ? CameraPositionTarget.Get() : Follower->GetObject(); }

    void OnDestroy() override;

protected:
    virtual void EnterPathInternal(bool snapCamera) {}
    virtual void LeavePathInternal() {}
    virtual engine::Routine ScrollToNodeInternal(engine::Ref<Node> node, bool tryInstantScroll, bool stopOnFirstNode,
                                                 Callback onScrollComplete);
    // Moves the follower of the main path to the point where this path begins, so that the way back leads there.
    void SetReturnParameters();
    // If the point is on another path, switches the camera to that one and returns true.
    bool GoToOtherPathOf(const SplinePoint& point, bool snapCamera);

private:
    engine::Routine Run();
    engine::TaskHandle running_;

    DESCRIBE(PathController, base(engine::Component), fields(Spline, Follower, UnlockNodeScrollSpeed),
             optional(CameraPositionTarget, PathEvents))
};

// Returns the node at a point of a path, or null if there is none.
Node* NodeAt(const SplinePoint& point);

}  // namespace game
