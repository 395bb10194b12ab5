#pragma once
// What players need to reach each level, and what they get for it. The PID is the level.

#include "content/tables/data_table.h"

namespace game {

struct PlayerLevelsDataTableEntry : DataTableEntryBase {
    int Level = 0;
    int RequiredXP = 0;                              // from the level before
    int KeyRechargeAmount = 0, KeyRechargeRate = 0;  // how many keys come back, and after how many seconds
    std::string Rewards;                             // a reward text
    int SPRechargeAmount = 0, SPRechargeRate = 0;    // of old

    DESCRIBE(PlayerLevelsDataTableEntry, base(DataTableEntryBase),
             fields(Level, RequiredXP, SPRechargeAmount, SPRechargeRate, KeyRechargeAmount, KeyRechargeRate, Rewards))
};

class PlayerLevelsDataTable final : public SimpleDataTableBase<PlayerLevelsDataTable, PlayerLevelsDataTableEntry> {
public:
    // What counts at this level. A player may stand at one that the table doesn't have, or has no longer: then it is
    // the nearest. Null in an empty table.
    const PlayerLevelsDataTableEntry* Nearest(int level) const;

    DESCRIBE(PlayerLevelsDataTable)

protected:
    std::string TableFilePath() const override { return "config/player_levels.json"; }
};

}  // namespace game
