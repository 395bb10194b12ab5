#pragma once
// What lies in a play area, what holds it, and what fills that: the bases of the battle's board and of the claw game.

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "engine/core/event.h"
#include "engine/core/object.h"

namespace game {

struct CollectionConfigTableEntry;
class RollTableBase;

// A thing that a collector picks up, and then processes: that is when it counts.
class ICollectable : public engine::Component {
public:
    struct CollectableEventargs {
        ICollectable* Collectable = nullptr;
    };
    engine::Event<ICollectable*, const CollectableEventargs&> ProcessedEvent;  // when its processing starts
    bool Processed = false;
    bool DeferredCollection = false;  // the board processes it after all others of a collection

    virtual engine::Routine Collect() = 0;
    // Once only, and all that is linked to it as well.
    virtual engine::Routine ProcessCoroutine(bool destroy);

    DESCRIBE(ICollectable, base(Component), fields(DeferredCollection))
};

// Tells when a container is full, and when it has room again.
class IContainerLimit : public engine::Component {
public:
    engine::Event<> ContainerAtLimitEvent, ContainerUnderLimitEvent;
    void OnContainerAtLimit() { ContainerAtLimitEvent.Raise(); }
    void OnContainerUnderLimit() { ContainerUnderLimitEvent.Raise(); }

    DESCRIBE(IContainerLimit, base(Component))
};

// Makes new things.
class ICollectableSpawner : public engine::Component {
public:
    std::string CollectableLootOverride;  // a roll table of its own, instead of the configuration's
    std::shared_ptr<RollTableBase> DefaultSpawnTable;

    using SpawnCallback = std::function<void(const std::vector<engine::Object*>&)>;
    virtual void Initialise(const CollectionConfigTableEntry* Config, const std::string& SpawnTableOverride);
    virtual engine::Routine Spawn(SpawnCallback callback) = 0;  // calls back once, with all that it made

    DESCRIBE(ICollectableSpawner, base(Component), fields(CollectableLootOverride))
};

// A place that its spawners fill, pass after pass, until it is full.
class ICollectableContainer : public engine::Component {
public:
    engine::Ref<IContainerLimit> ContainerLimit;
    std::vector<engine::Ref<ICollectableSpawner>> CollectableSpawners;
    bool ContainerFull = false;  // the last fill ended because there was no more room

    engine::Routine FillContainerCoroutine();
    void ResetLimits() { ContainerFull = LimitHit = false; }

    void OnStart() override;  // listens to its limit

protected:
    virtual engine::Routine FillContainerInternalCoroutine() = 0;  // one pass
    virtual void ContainerAtLimit() { LimitHit = true; }
    virtual void ContainerUnderLimit() { LimitHit = false; }
    bool LimitHit = false;

    DESCRIBE(ICollectableContainer, base(Component), fields(ContainerLimit, CollectableSpawners))
};

}  // namespace game
