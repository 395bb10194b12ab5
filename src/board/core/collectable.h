#pragma once
// Base classes of the battle's board and of the claw game: things to collect, containers that hold them, and spawners
// that bring new things.

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "engine/core/event.h"
#include "engine/core/object.h"

namespace game {

struct CollectionConfigTableEntry;
class RollTableBase;

// Something that a collector picks up and then processes. Its effect in the fight, if any, comes when it is processed.
class ICollectable : public engine::Component {
public:
    struct CollectableEventargs {
        ICollectable* Collectable = nullptr;
    };
    engine::Event<ICollectable*, const CollectableEventargs&> ProcessedEvent;  // raised while it is processed
    bool Processed = false;
    bool DeferredCollection = false;  // the board processes it at the end of the move, after all cascades

    virtual engine::Routine Collect() = 0;
    // By default, processes this collectable and everything linked to it, each only once.
    virtual engine::Routine ProcessCoroutine(bool destroy);

    DESCRIBE(ICollectable, base(Component), fields(DeferredCollection))
};

// Sends events that tell a container that it is full, or that it may be filled again.
class IContainerLimit : public engine::Component {
public:
    engine::Event<> ContainerAtLimitEvent, ContainerUnderLimitEvent;
    void OnContainerAtLimit() { ContainerAtLimitEvent.Raise(); }
    void OnContainerUnderLimit() { ContainerUnderLimitEvent.Raise(); }

    DESCRIBE(IContainerLimit, base(Component))
};

class ICollectableSpawner : public engine::Component {
public:
    std::string CollectableLootOverride;  // name of a roll table to use instead of the configuration's
    std::shared_ptr<RollTableBase> DefaultSpawnTable;

    using SpawnCallback = std::function<void(const std::vector<engine::Object*>&)>;
    virtual void Initialise(const CollectionConfigTableEntry* Config, const std::string& SpawnTableOverride);
    virtual engine::Routine Spawn(SpawnCallback callback) = 0;  // passes the new objects to `callback`, if it is set

    DESCRIBE(ICollectableSpawner, base(Component), fields(CollectableLootOverride))
};

// A container that its spawners fill in passes until LimitHit is set.
class ICollectableContainer : public engine::Component {
public:
    engine::Ref<IContainerLimit> ContainerLimit;
    std::vector<engine::Ref<ICollectableSpawner>> CollectableSpawners;
    bool ContainerFull = false;  // the last fill has finished

    engine::Routine FillContainerCoroutine();
    void ResetLimits() { ContainerFull = LimitHit = false; }

    void OnStart() override;  // subscribes to ContainerLimit

protected:
    virtual engine::Routine FillContainerInternalCoroutine() = 0;  // one pass
    virtual void ContainerAtLimit() { LimitHit = true; }
    virtual void ContainerUnderLimit() { LimitHit = false; }
    bool LimitHit = false;

    DESCRIBE(ICollectableContainer, base(Component), fields(ContainerLimit, CollectableSpawners))
};

}  // namespace game
