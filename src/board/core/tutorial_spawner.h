#pragma once
// Always spawns copies of the same template in the same place.

#include "board/core/collectable.h"

namespace game {

class TutorialSpawner final : public ICollectableSpawner {
public:
    engine::Ref<engine::Object> SpawnTemplate, SpawnLocation;
    int CountToSpawn = 1;
    float TimeBetweenSpawns = 1;  // seconds

    engine::Routine Spawn(SpawnCallback callback) override;
    engine::Object* SpawnObject();  // null without a template or a location

    DESCRIBE(TutorialSpawner, base(ICollectableSpawner),
             fields(SpawnTemplate, SpawnLocation, CountToSpawn, TimeBetweenSpawns))
};

}  // namespace game
