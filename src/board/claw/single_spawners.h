#pragma once
// Two small spawners of the claw game: one for the special item of a full star meter, one for the orbs of a lesson.

#include "board/claw/claw_spawner.h"

namespace game {

class ClawItemSpawner final : public ClawSpawner {
public:
    engine::Ref<engine::Object> SpawnTransform;
    int TableRollsPerSpawn = 1;
    float TimeBetweenSpawns = 1;  // seconds
    float TorqueToApply = 0;      // spins the new item

    engine::Routine Spawn(SpawnCallback callback) override;

    DESCRIBE(ClawItemSpawner, base(ClawSpawner),
             fields(SpawnTransform, TableRollsPerSpawn, TimeBetweenSpawns, TorqueToApply))
};

class ElementTutorialSpawner final : public ClawSpawner {
public:
    engine::Ref<engine::Object> FirePrefab, WaterPrefab, EarthPrefab, SpawnLocation;
    int CountToSpawn = 1;
    float TimeBetweenSpawns = 1;  // seconds
    engine::Ref<engine::Object> PrefabToSpawn;

    void SetElement(ElementType Element);  // Fire, Water or Earth
    engine::Routine Spawn(SpawnCallback callback) override;

    DESCRIBE(ElementTutorialSpawner, base(ClawSpawner),
             fields(FirePrefab, WaterPrefab, EarthPrefab, SpawnLocation, CountToSpawn, TimeBetweenSpawns),
             optional(PrefabToSpawn), method(SetElement))
};

}  // namespace game
