#pragma once
// Fills the claw game with orbs, strings of orbs, specials and mystery boxes, each kind at places of its own. Orbs and
// specials can come in a casing.

#include "board/claw/claw_spawner.h"

namespace game {

class CollectableSpawner final : public ClawSpawner {
public:
    using Places = std::vector<engine::Ref<engine::Object>>;  // null: the spawner's own position

    Places OrbCasingsToSpawn, PowerUpCasingsToSpawn;  // templates; null: no casing
    Places ElementSpawnPositions, ElementStringSpawnPositions, PowerUpSpawnPositions, MysteryBoxSpawnPositions;
    bool RandomElementSpawnLocation = false, RandomElementStringSpawnLocation = false,
         RandomPowerUpSpawnLocation = false;
    int TableRollsPerSpawn = 1;
    float TimeBetweenSpawns = 1;  // seconds
    using ClawSpawner::ElementsInUse;

    void Initialise(const CollectionConfigTableEntry* Config, const std::string& SpawnTableOverride) override;
    engine::Routine Spawn(SpawnCallback callback) override;
    void HandlePreResultEvaluation(RollTableObjectBase& sender);

    DESCRIBE(CollectableSpawner, base(ClawSpawner),
             fields(OrbCasingsToSpawn, ElementSpawnPositions, RandomElementSpawnLocation, ElementStringSpawnPositions,
                    RandomElementStringSpawnLocation, RandomPowerUpSpawnLocation, TableRollsPerSpawn,
                    TimeBetweenSpawns),
             optional(PowerUpCasingsToSpawn, PowerUpSpawnPositions, MysteryBoxSpawnPositions))

private:
    // The places for one kind of thing that are still free in this spawn.
    class FreePlaces;
    engine::Object* SpawnOne(const engine::Object* original, std::array<FreePlaces, 4>& free);
    void AddCasing(engine::Object* item, const Places& casings);
};

}  // namespace game
