#pragma once
// Obstacles that guard a node: a gate, rubble, somebody asleep on the road. They open before the node does. And things
// beside a node that look one way while it is closed, and another way afterwards.

#include "engine/core/object.h"
#include "engine/data/describe.h"
#include "map/node_meta_data.h"

namespace game {

enum class UnlockableState { Locked, Active, Passed, Breaking, Broken };
DESCRIBE_ENUM(UnlockableState, Locked, Active, Passed, Breaking, Broken)

class INodeBlocker : public engine::Component {
public:
    UnlockableState CurrentState = UnlockableState::Locked;  // Passed: the way is free

    virtual bool IsNavBlocked() const { return false; }  // the player has still to do something elsewhere
    virtual void Init() = 0;
    virtual void Activate(const NodePlacementData& node) = 0;  // the node is about to open
    virtual void SetState(UnlockableState state) = 0;          // shows it at once
    virtual bool WaitsForPlayer() const { return CurrentState == UnlockableState::Active; }
    virtual void Clear() {}  // the player has tapped it, or the place behind it

private:
    DESCRIBE(INodeBlocker, base(engine::Component))
};

class INodeStateToggle : public engine::Component {
public:
    virtual void TurnOn() = 0;  // at once, as it is when the node is open
    virtual void TurnOff() = 0;

private:
    DESCRIBE(INodeStateToggle, base(engine::Component), method(TurnOn, TurnOff))
};

}  // namespace game
