#pragma once
// Makes the blocks that come into a column: by chance, or as a table for this battle says.

#include "board/core/collectable.h"
#include "data/vocabulary.h"

namespace game {

class DropGameBoard;

class DropBoardItemSpawner final : public ICollectableSpawner {
public:
    static inline std::vector<BlockType> RequiredSpawnTypes, TypesSpawnedThisRound;  // of all columns together
    static void ResetSpawnedTypes() { TypesSpawnedThisRound.clear(); }

    engine::Ref<engine::Object> SpawnTransform;  // where new blocks appear
    int TableRollsPerSpawn = 0;
    DropGameBoard* GameBoardReference = nullptr;  // lives longer
    int ColumnIndex = 0;
    int ObstaclesPendingSpawn = 0;
    int SpawnWeight = 10, InitialSpawnWeight = 0;

    void Initialise(const CollectionConfigTableEntry* Config, const std::string& SpawnTableOverride) override;
    engine::Routine Spawn(SpawnCallback callback) override;
    void SetInitialSpawnWeight(int spawnWeight) { SpawnWeight = InitialSpawnWeight = spawnWeight; }
    engine::Object* RequestFreeBlock(engine::Object* spawnTransform, BlockType blockType);
    bool TryFixedSpawn(const SpawnCallback& callback);
    void UpdateHealthSpawning();
    void UpdateObstacleSpawning();
    int GetCurrentSpawnWeight() const;

    DESCRIBE(DropBoardItemSpawner, base(ICollectableSpawner))
};

}  // namespace game
