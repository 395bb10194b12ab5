#pragma once
// What players need for each level, and what they get for it. The PID is the level.

#include "content/tables/data_table.h"

namespace game {

struct PlayerLevelsDataTableEntry : DataTableEntryBase {
    int Level = 0;
    int RequiredXP = 0;                              // experience needed since the previous level
    int KeyRechargeAmount = 0, KeyRechargeRate = 0;  // how many keys return at a time, and after how many seconds
    std::string Rewards;                             // such as "Key,2|SoftCurrency,100"
    int SPRechargeAmount = 0, SPRechargeRate = 0;    // unused

    DESCRIBE(PlayerLevelsDataTableEntry, base(DataTableEntryBase),
             fields(Level, RequiredXP, SPRechargeAmount, SPRechargeRate, KeyRechargeAmount, KeyRechargeRate, Rewards))
};

class PlayerLevelsDataTable final : public SimpleDataTableBase<PlayerLevelsDataTable, PlayerLevelsDataTableEntry> {
public:
    // Returns the row for this level, or else the nearest one: a player may have a level that isn't in the table.
    // Returns null only if the table is empty.
    const PlayerLevelsDataTableEntry* Nearest(int level) const;

    DESCRIBE(PlayerLevelsDataTable)

protected:
    std::string TableFilePath() const override { return "config/player_levels.json"; }
};

}  // namespace game
