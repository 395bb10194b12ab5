#pragma once
// What a node plays when it opens or was won: steps, one after the other. The kinds of step are in node_events.h.
//
//   { "name": "Gate Opens", "NodeEventGroup": { "UnlockEvents": ["Fly There", "Gate", "Fly Back"] }, "children": ... }

#include "engine/core/event.h"
#include "engine/scene/reference.h"

namespace game {

class NodeEvent : public engine::Component {
public:
    virtual engine::Routine UnlockEvent();  // ends when it is over; at least a frame later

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
