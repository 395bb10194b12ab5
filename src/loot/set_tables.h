#pragma once
// Sets: chests with creatures, currencies and items, as the shop sells them.

#include "data/records/set_data.h"
#include "loot/roll_table_loader.h"

namespace game {

class ContentSetData;

class SetTables final : public ZXRollTableInteraface<SetTables, ZXRollTableMonsterObjectData> {
public:
    // One roll. Seed 0 is chance; with any other the result is the same each time. Without such a table it is empty.
    SetData GetSet(const std::string& rollTable, int seed, int monsterLevel) const;
    SetData GetSetData(const ContentSetData& set, int seed, int monsterLevel) const;  // in the chest of the set

    DESCRIBE(SetTables)

protected:
    std::string RollTableSourceFileName() const override { return "roll_table_sets.json"; }
};

}  // namespace game
