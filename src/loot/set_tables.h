#pragma once
// Sets are chests with creatures, currencies and items, which the market can sell.

#include "data/records/set_data.h"
#include "loot/roll_table_loader.h"

namespace game {

class ContentSetData;

class SetTables final : public ZXRollTableInteraface<SetTables, ZXRollTableMonsterObjectData> {
public:
    // Rolls the table once. Returns an empty set if there is no such table. The same seed always gives the same result,
    // except for 0, which gives a random one.
    SetData GetSet(const std::string& rollTable, int seed, int monsterLevel) const;
    // Calls GetSet() with the set's table. If the set names a chest, this replaces the chest from the table.
    SetData GetSetData(const ContentSetData& set, int seed, int monsterLevel) const;

    DESCRIBE(SetTables)

protected:
    std::string RollTableSourceFileName() const override { return "roll_table_sets.json"; }
};

}  // namespace game
