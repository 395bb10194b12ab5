/*
 * Plays the steps of a group strictly one after another, then raises UnlockGroupComplete, even if
 * there were no steps.
 */
#include "map/events/node_event_group.h"

#include "navigation/busy.h"

namespace game {

REGISTER(NodeEvent, NodeEventGroup)

engine::Routine NodeEvent::UnlockEvent() {
    co_await engine::NextFrame();
}

engine::Routine NodeEventGroup::RunEventGroup() {
    if (WaitForTutorial) co_await engine::Until([] { return !IsTutorialRunning(); });
    // A copy, so that the list can change while a step is awaited.
    const auto events = UnlockEvents;
    for (const engine::Ref<NodeEvent>& event : events)
        if (event) co_await event->UnlockEvent();
    UnlockGroupComplete.Raise();
}

}  // namespace game
