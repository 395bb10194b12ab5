#pragma once
// What happens when the follower of a side path reaches one of its points.

#include "core/base/singleton.h"
#include "engine/anim/animator.h"
#include "map/path/spline.h"

namespace game {

class AutomatedPath;

class MapPathEvent : public engine::Component {
public:
    enum class EventState { Inactive, Waiting, Complete };
    int PathEventID = 0;  // index in PathEvents of its path; AutomatedPathController doesn't set it

    virtual void DoEvent(AutomatedPath* path) {}
    virtual void EventComplete(AutomatedPath* path) {}  // called when the animation that the event waits for has played

    DESCRIBE(MapPathEvent, base(engine::Component), fields(PathEventID))
};

// On the way back, leads the camera to another path.
class MapPathEndPointEvent final : public MapPathEvent {
public:
    EventState CurrentState = EventState::Inactive;
    int TargetPathID = 0;

    void DoEvent(AutomatedPath* path) override;

    DESCRIBE(MapPathEndPointEvent, base(MapPathEvent), fields(TargetPathID))
};

// On the first visit, stops the movement until the InteractiveController that is linked to it has played its animation.
class MapPathWaitForAnimCompleteEvent final : public MapPathEvent {
public:
    EventState CurrentState = EventState::Inactive;
    bool AutoPlayOnArrival = false;
    engine::Ref<engine::Animator> AutoPlayAnimator;

    void DoEvent(AutomatedPath* path) override;
    void EventComplete(AutomatedPath* path) override;
    void Reset() { CurrentState = EventState::Inactive; }

    DESCRIBE(MapPathWaitForAnimCompleteEvent, base(MapPathEvent), fields(AutoPlayOnArrival, AutoPlayAnimator),
             method(Reset))
};

}  // namespace game
