#pragma once
// Interfaces for what stands at a node: obstacles in front of it, such as a gate or a barrier, which open before the
// node does; and things that look different once the node is open.

#include "engine/core/object.h"
#include "engine/data/describe.h"
#include "map/node_meta_data.h"

namespace game {

enum class UnlockableState { Locked, Active, Passed, Breaking, Broken };
DESCRIBE_ENUM(UnlockableState, Locked, Active, Passed, Breaking, Broken)

class INodeBlocker : public engine::Component {
public:
    UnlockableState CurrentState = UnlockableState::Locked;  // Passed: the way is free

    virtual bool IsNavBlocked() const { return false; }  // whether the obstacle depends on a node that can't be passed
    virtual void Init() = 0;
    virtual void Activate(const NodePlacementData& node) = 0;  // called when the node is about to open
    virtual void SetState(UnlockableState state) = 0;          // also shows the state
    virtual bool WaitsForPlayer() const { return CurrentState == UnlockableState::Active; }
    virtual void Clear() {}  // called by taps on the obstacle or its node, and by buttons that lead there

private:
    DESCRIBE(INodeBlocker, base(engine::Component))
};

class INodeStateToggle : public engine::Component {
public:
    virtual void TurnOn() = 0;  // shows the look of an open or won node, without a transition
    virtual void TurnOff() = 0;

private:
    DESCRIBE(INodeStateToggle, base(engine::Component), method(TurnOn, TurnOff))
};

}  // namespace game
