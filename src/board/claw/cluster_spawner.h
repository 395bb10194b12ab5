#pragma once
// Fills the claw game with clusters: bodies whose slots hold gems of another table. Specials and mystery boxes come
// between them.

#include "board/claw/claw_spawner.h"
#include "board/claw/trigger_zones.h"

namespace game {

class CollectableCluster;

class ClusterSpawner final : public ClawSpawner {
public:
    std::string GemTableOverride;  // name of the table with the gems
    std::vector<engine::Ref<TriggerSpawnPoint>> SpawnLocations;
    float TimeBetweenSpawns = 0;  // seconds of real time
    std::shared_ptr<RollTableBase> GemSpawnTable;
    using ClawSpawner::ElementsInUse;

    void Initialise(const CollectionConfigTableEntry* Config, const std::string& SpawnTableOverride) override;
    // Calls `callback` after each spawn location, with all objects created so far.
    engine::Routine Spawn(SpawnCallback callback) override;
    void HandlePreResultEvaluation(RollTableObjectBase& sender);

    DESCRIBE(ClusterSpawner, base(ClawSpawner), fields(GemTableOverride, SpawnLocations, TimeBetweenSpawns))

private:
    void PrepareRoll(RollTableBase* table);
    bool ChooseGems();  // false if a gem has no effect
    engine::Object* SpawnOne(const engine::Object* original, const engine::Object& point);
    void FillCluster(CollectableCluster& cluster);
};

}  // namespace game
