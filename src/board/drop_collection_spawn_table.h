#pragma once
// Tables of fixed blocks, which battles and boards can use instead of random ones. A row is for one refill, and has a
// cell for each column: "Fire|Ice|Water" is a frozen fire block, then a water block.

#include <array>

#include "content/tables/multi_data_table.h"
#include "content/types/vocabulary.h"

namespace game {

DESCRIBED_ENUM(FixedSpawnType, BlockType, SpawnWeight)

struct DropCollectionSpawnTableEntry : DataTableEntryBase {
    static constexpr int kColumns = 8;

    int Turn = 0;  // number of the refill, from 0
    std::string FixedSpawnType;
    std::string Column1, Column2, Column3, Column4, Column5, Column6, Column7, Column8;

    // ---- Parsed from the cells ----
    game::FixedSpawnType SpawnType = game::FixedSpawnType::BlockType;
    engine::OrderedMap<int, std::vector<BlockType>> SpawnValues;  // by column
    engine::OrderedMap<int, int> SpawnWeights;

    std::array<const std::string*, kColumns> Cells() const {
        return {&Column1, &Column2, &Column3, &Column4, &Column5, &Column6, &Column7, &Column8};
    }

    DESCRIBE(DropCollectionSpawnTableEntry, base(DataTableEntryBase),
             fields(Turn, FixedSpawnType, Column1, Column2, Column3, Column4, Column5, Column6, Column7, Column8))
};

class DropCollectionSpawnTable final
    : public MultiDataTableBase<DropCollectionSpawnTable, DropCollectionSpawnTableEntry> {
public:
    static void ParseEntry(DropCollectionSpawnTableEntry& entry);

    DESCRIBE(DropCollectionSpawnTable)

protected:
    std::string ManifestFilePath() const override {
        return "config/fixed_drop_spawn_tables/fixed_drop_spawn_tables.manifest";
    }
    void OnSubTableLoadComplete(SubTable& subtable) override;
};

}  // namespace game
