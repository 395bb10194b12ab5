#pragma once
// The puzzle boards: their size, which blocks fall, and how often. Each battle names a board for each difficulty.

#include "content/tables/data_table.h"
#include "content/tables/number_list.h"
#include "content/types/vocabulary.h"

namespace game {

struct CollectionConfigTableEntry : DataTableEntryBase {
    virtual ~CollectionConfigTableEntry() = default;  // lets code cast it to DropCollectionConfigTableEntry
    std::string MainSpawnTableName;
    ElementType PrimaryElement = ElementType::None;
    DESCRIBE(CollectionConfigTableEntry, base(DataTableEntryBase), fields(MainSpawnTableName, PrimaryElement))
};

struct DropCollectionConfigTableEntry : CollectionConfigTableEntry {
    int ColumnCount = 0, RowCount = 0;
    bool CheckPatterns = false;
    int SquarePatternLength = 0;

    // ---- Falling blocks ----
    std::string SpawnTable;
    int MinItemsSpawned = 0, MaxItemsSpawned = 0;
    NumberList SpawnWeightValues, MaxSpawnedPerColumn;
    NumberList InitialMinSpawnRowValues, InitialMaxSpawnRowValues;
    int PrimaryBlockWeight = 0, SecondaryBlockWeight = 0, TertiaryBlockWeight = 0, HealingSpawnWeight = 0,
        RemainingBlockWeight = 0;
    int SCBlockIncrement = 1, HCBlockIncrement = 1;  // how many coins, or gems, a block gives

    // ---- Obstacles ----
    int MaxRocks = 0, MaxObstacles = 0, MaxColourChangers = 0;
    int ObstacleSpawnDelay = 0;
    NumberList ObstacleLimits;  // by column, like DangerZoneDepthValues
    NumberList DangerZoneDepthValues;
    int FreezeColumnChance = 0, MaxFrozenItems = 0, MaxFrozenColumns = 0, FrozenColumnDuration = 0,
        MinColumnFreezeItems = 0;

    DESCRIBE(DropCollectionConfigTableEntry, base(CollectionConfigTableEntry),
             fields(CheckPatterns, MinItemsSpawned, MaxItemsSpawned, ColumnCount, RowCount, MaxRocks, MaxObstacles,
                    FreezeColumnChance, MaxFrozenItems, MaxFrozenColumns, FrozenColumnDuration, MinColumnFreezeItems,
                    MaxColourChangers, SquarePatternLength, ObstacleSpawnDelay, PrimaryBlockWeight,
                    SecondaryBlockWeight, TertiaryBlockWeight, HealingSpawnWeight, RemainingBlockWeight,
                    SCBlockIncrement, HCBlockIncrement),
             stored(InitialMinSpawnRowValues, "InitialMinSpawnRows"),
             stored(InitialMaxSpawnRowValues, "InitialMaxSpawnRows"), stored(SpawnWeightValues, "SpawnWeights"),
             stored(MaxSpawnedPerColumn, "MaxSpawnPerColumn"), stored(DangerZoneDepthValues, "DangerZoneDepth"),
             stored(ObstacleLimits, "ColumnObstacleLimits"), fields(SpawnTable))
};

class DropCollectionConfigDataTable final
    : public SimpleDataTableBase<DropCollectionConfigDataTable, DropCollectionConfigTableEntry> {
public:
    const DropCollectionConfigTableEntry* GetEntryByID(int pID) const { return GetValue(pID); }

    DESCRIBE(DropCollectionConfigDataTable)

protected:
    std::string TableFilePath() const override { return "config/collections/drop_collection_configs.json"; }
};

}  // namespace game
