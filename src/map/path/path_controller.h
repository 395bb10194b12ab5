#pragma once
// The paths of a chapter's map. Each is a spline with a follower that moves along it, and the camera goes with the
// follower of the one that is entered. This is what all kinds of path have in common.
//
//   scrollable_path_controller.h    the main path, which the player drags
//   automated_path_controller.h     side paths, which run by themselves

#include <functional>
#include <optional>

#include "engine/ui/gesture.h"
#include "map/path/spline.h"

namespace game {

class MapCameraController;
class MapPathEvent;
class Node;

struct ControlPointReachedArgs {
    int nodeIndex = 0;  // of the point on its spline
    bool isEnteringPath = false;
};
struct NodeReachedArgs {
    engine::Ref<Node> node;
};

class PathController : public engine::Component {
public:
    engine::Event<const NodeReachedArgs&> NodeReachedEvent;
    engine::Event<const ControlPointReachedArgs&> ControlPointReachedEvent;

    // ---- Of the scene ----
    engine::Ref<game::Spline> Spline;
    engine::Ref<SplineFollower> Follower;
    engine::Ref<engine::Object> CameraPositionTarget;  // where the camera looks; the follower, when there is no other
    engine::Ref<MapCameraController> CameraController;
    std::vector<engine::Ref<MapPathEvent>> PathEvents;
    float UnlockNodeScrollSpeed = 3;  // of the follower on its way to a node

    // ---- How it stands ----
    bool IsActive = false;    // entered
    bool AllowUpdate = true;  // off: it stands still
    bool Initialised = false;
    int CurrentSplineIndex = 0;  // of the segment that the follower is in
    engine::GestureState CurrentSwipeState = engine::GestureState::Possible;
    engine::Vec2 DragVelocity;  // screen heights a second
    engine::Ref<SplinePoint> LastNodeReached;
    // The way to a node that was asked for. It counts as under way until the player touches the map, also when it was
    // over at once.
    std::optional<engine::TaskHandle> ScrollToNodeRoutine;

    virtual void Initialise();
    virtual void ScrollGestureUpdate(const engine::Gesture& gesture);
    virtual void EnterPath(bool snapCamera);
    virtual void LeavePath();
    virtual void UpdatePath() {}           // once a frame while it is entered
    virtual void HubView(bool enabled) {}  // it stands still while something else is looked at
    using Callback = std::function<void()>;
    // To a node, at once or as a ride. The callback comes when it is there; not when the player takes over.
    void ScrollToNode(engine::Ref<Node> node, bool tryInstantScroll, bool stopOnFirstNode, Callback onScrollComplete);

    void OnControlPointReached(SplinePoint* controlPoint, bool isEnteringPath);
    engine::Object* Target() const { return CameraPositionTarget ? CameraPositionTarget.Get() : Follower->GetObject(); }

    void OnDestroy() override;

protected:
    virtual void EnterPathInternal(bool snapCamera) {}
    virtual void LeavePathInternal() {}
    virtual engine::Routine ScrollToNodeInternal(engine::Ref<Node> node, bool tryInstantScroll, bool stopOnFirstNode,
                                                 Callback onScrollComplete);
    // Puts the main path where this one leaves it, so that the way back leads there.
    void SetReturnParameters();
    // When the node stands on another path, the camera goes over to that.
    bool GoToOtherPathOf(const SplinePoint& point, bool snapCamera);

private:
    engine::Routine Run();
    engine::TaskHandle running_;

    DESCRIBE(PathController, base(engine::Component),
             fields(Spline, Follower, CameraPositionTarget, PathEvents, UnlockNodeScrollSpeed))
};

// The node that stands at a point of a path; null when none does.
Node* NodeAt(const SplinePoint& point);

}  // namespace game
