#pragma once
// What happens when the ride along a side path comes to one of its points.

#include "core/base/singleton.h"
#include "engine/anim/animator.h"
#include "map/path/spline.h"

namespace game {

class AutomatedPath;
class MapCameraController;

class MapPathEvent : public engine::Component {
public:
    enum class EventState { Inactive, Waiting, Complete };
    int PathEventID = 0;  // its place among the events of its path

    virtual void DoEvent(AutomatedPath* path) {}
    virtual void EventComplete(AutomatedPath* path) {}  // what it waited for has happened

    DESCRIBE(MapPathEvent, base(engine::Component), fields(PathEventID))
};

// On the way back, the camera goes over to another path here.
class MapPathEndPointEvent final : public MapPathEvent {
public:
    EventState CurrentState = EventState::Inactive;
    int TargetPathID = 0;

    void DoEvent(AutomatedPath* path) override;

    DESCRIBE(MapPathEndPointEvent, base(MapPathEvent), fields(TargetPathID))
};

// The ride waits here until something has been played to its end.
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
