#pragma once
// A board without the game around it: only what a battle needs is loaded. During a round, a tray shows what has fallen
// into the basket. A button ends the round and collects these things. ./play --scene basket

#include "board/core/collection_system_base.h"
#include "engine/physics/collider.h"
#include "engine/ui/image.h"

namespace game {

class DevelopmentCombatLoader final : public MonoSingleton<DevelopmentCombatLoader> {
public:
    bool Initialised = false;  // scenes can set it, but nothing reads it
    engine::Routine LoadData();
    void OnStart() override { Start(LoadData()); }

    DESCRIBE(DevelopmentCombatLoader, base(engine::Component), fields(Initialised))
};

class DevelopmentCollectionSystem final : public CollectionSystemBase {
public:
    int WaitingOnSpawnersCount = 0;

    engine::Routine Initialise(int pID, bool ForceInitialise, std::string spawnTableOverride) override;
    void ActivateCollector() override;
    engine::Routine CollectionRoutine() override;
    void Collect(IGameController* sender);  // the player's move: it ends the round
    void SetIdle() { CurrentState = CollectionSystemState::Idle; }

    const CollectionConfigTableEntry* LoadConfiguration(int pID) override;  // throws: this board has no configuration
    void ForceCollect() override { ActivateCollector(); }
    void ReadyOpponentCollect(CombatFlowBase* sender, const TeamEventArgs& e) override {
        OnOpponentCollectionComplete();
    }
    engine::Routine FillContainers() override { co_return; }
    void SpawnerAtLimit() override { --WaitingOnSpawnersCount; }
    void SpawnerUnderLimit() override { ++WaitingOnSpawnersCount; }

    // There are no turns, specials or rewards here.
    void ReadyPlayerCollect() override {}
    void ReadyPostOpponentSpawn(CombatFlowBase* sender, const TeamEventArgs& e) override {}
    void EnableUserInteraction() override {}
    void DisableUserInteraction() override {}
    void OnSpecialActivated() override {}
    void OnSpecialComplete() override {}
    void HandleCollectionReward(const RewardData& reward) override {}

    void OnStart() override { Start(Initialise(0, false, {})); }
    void Update() override {}  // no-op: the base class would keep refilling the containers

    DESCRIBE(DevelopmentCollectionSystem, base(CollectionSystemBase),
             optional(CollectorControlButton, NonContainerSpawners, SpawnItemRoot), method(ActivateCollector))
};

class DevelopmentCollector final : public ICollector, public engine::IZoneHandler2D {
public:
    bool Collecting = false;
    std::vector<engine::Ref<engine::Image>> Images;  // the tray

    engine::Routine Collect() override;
    void StopCollecting() { Collecting = false; }
    void AddCollectable(engine::Object* object);  // only during a round, and up to six
    engine::Routine ProcessCollectables() override;
    void CollectableProcessed(ICollectable* sender, const ICollectable::CollectableEventargs& e) override {}

    void OnZoneEntered(engine::Collider2D& collider) override { AddCollectable(collider.GetObject()); }
    void OnZoneLeft(engine::Collider2D& collider) override {}

    DESCRIBE(DevelopmentCollector, base(ICollector), fields(Images), method(StopCollecting))
};

class DevelopmentInputController final : public IGameController {
public:
    void Initialise() override;  // lets a click on this object's button end the round
    void Activate() { OnInputComplete(); }
    void Reset() override {}

    DESCRIBE(DevelopmentInputController, base(IGameController), method(Activate))
};

// Drops copies of its things into the basket, one per call.
class DevelopmentDropper final : public engine::Component {
public:
    std::vector<engine::Ref<engine::Object>> Things;
    float Width = 3;
    void Drop();

    DESCRIBE(DevelopmentDropper, base(engine::Component), fields(Things, Width), method(Drop))

private:
    size_t next_ = 0;
};

}  // namespace game
