#pragma once
// Makes the blocks that come into a column: by chance, or as a table for this battle says.

#include "board/core/collectable.h"
#include "content/types/vocabulary.h"
#include "engine/base/ordered_map.h"
#include "loot/roll_table.h"

namespace game {

class DropBlock;
class DropGameBoard;
struct DropCollectionConfigTableEntry;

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
    int HealthBlockSpawnTurn = 0, ObstacleSpawnTurn = 0;  // the first refills that can bring such blocks
    bool AllowHealthSpawning = false, AllowObstacleSpawning = false;
    bool IsInitialised = false;
    const DropCollectionConfigTableEntry* DropConfig = nullptr;  // of a table
    // By refill, what falls into this column whatever chance would say.
    engine::OrderedMap<int, std::vector<BlockType>> SpawnTypeTable;
    engine::OrderedMap<int, int> SpawnWeightTable;

    void Initialise(const CollectionConfigTableEntry* Config, const std::string& SpawnTableOverride) override;
    void InitSpawnTable(const std::string& tableName);
    void InitialiseSpawnWeights();
    void SetInitialSpawnWeight(int spawnWeight) { SpawnWeight = InitialSpawnWeight = spawnWeight; }
    int GetCurrentSpawnWeight() const;

    engine::Routine Spawn(SpawnCallback callback) override;
    bool TryFixedSpawn(const SpawnCallback& callback);  // false: nothing is fixed for this refill
    engine::Object* RequestFreeBlock(engine::Object* spawnTransform, BlockType blockType);  // null: none is left
    void UpdateHealthSpawning();
    void UpdateObstacleSpawning();

    // ---- What can be drawn now, and how likely it is ----
    void DropBlockPreRoll(RollTableObjectBase& sender);
    void DropBlocksPreRoll(RollTableBase& sender, RollTableBase::RollTableEventArgs& e);

private:
    BlockType RollType();
    DropBlock* PlaceBlock(engine::Object* parent);

    DESCRIBE(DropBoardItemSpawner, base(ICollectableSpawner))
};

}  // namespace game
