#pragma once
// Spawns the new blocks of a column: at random, or from a table of fixed blocks.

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
    static inline std::vector<BlockType> RequiredSpawnTypes, TypesSpawnedThisRound;  // shared by all columns
    static void ResetSpawnedTypes() { TypesSpawnedThisRound.clear(); }

    engine::Ref<engine::Object> SpawnTransform;  // where new blocks appear
    int TableRollsPerSpawn = 0;
    DropGameBoard* GameBoardReference = nullptr;  // outlives the spawner
    int ColumnIndex = 0;
    int ObstaclesPendingSpawn = 0;
    int SpawnWeight = 10, InitialSpawnWeight = 0;
    int HealthBlockSpawnTurn = 0, ObstacleSpawnTurn = 0;  // the first refills that can roll healing blocks, or rocks
    bool AllowHealthSpawning = false, AllowObstacleSpawning = false;
    bool IsInitialised = false;
    const DropCollectionConfigTableEntry* DropConfig = nullptr;  // owned by its table
    // Fixed blocks and weights for this column, by the number of the refill. The weights don't affect the rolls.
    engine::OrderedMap<int, std::vector<BlockType>> SpawnTypeTable;
    engine::OrderedMap<int, int> SpawnWeightTable;

    void Initialise(const CollectionConfigTableEntry* Config, const std::string& SpawnTableOverride) override;
    void InitSpawnTable(const std::string& tableName);
    void InitialiseSpawnWeights();
    void SetInitialSpawnWeight(int spawnWeight) { SpawnWeight = InitialSpawnWeight = spawnWeight; }
    int GetCurrentSpawnWeight() const;

    engine::Routine Spawn(SpawnCallback callback) override;
    bool TryFixedSpawn(const SpawnCallback& callback);  // false if SpawnTypeTable has no entry for this refill
    // Can return null, usually because no block is left.
    engine::Object* RequestFreeBlock(engine::Object* spawnTransform, BlockType blockType);
    void UpdateHealthSpawning();
    void UpdateObstacleSpawning();

    // ---- Before a roll: which types are allowed, and how likely they are ----
    void DropBlockPreRoll(RollTableObjectBase& sender);
    void DropBlocksPreRoll(RollTableBase& sender, RollTableBase::RollTableEventArgs& e);

private:
    BlockType RollType();
    DropBlock* PlaceBlock(engine::Object* parent);

    DESCRIBE(DropBoardItemSpawner, base(ICollectableSpawner))
};

}  // namespace game
