#pragma once
// A sequence of steps that a node plays when it opens or when its battle was won. The kinds of step are in
// node_events.h.
//
//   { "name": "Gate Opens", "NodeEventGroup": { "UnlockEvents": ["Fly There", "Gate", "Fly Back"] }, "children": ... }

#include "engine/core/event.h"
#include "engine/scene/reference.h"

namespace game {

class NodeEvent : public engine::Component {
public:
    virtual engine::Routine UnlockEvent();  // ends when the step is over; by default after one frame

    DESCRIBE(NodeEvent, base(engine::Component))
};

class NodeEventGroup final : public engine::Component {
public:
    bool WaitForTutorial = true;
    std::vector<engine::Ref<NodeEvent>> UnlockEvents;
    engine::Event<> UnlockGroupComplete;

    engine::Routine RunEventGroup();
    void Run() { Start(RunEventGroup()); }

    DESCRIBE(NodeEventGroup, base(engine::Component), fields(WaitForTutorial, UnlockEvents), method(Run))
};

}  // namespace game
