/*
 * Finds the row for a player's level, falling back to the closest PID.
 */
#include "content/tables/player_levels_data_table.h"

#include <cstdlib>

namespace game {

SYSTEM(PlayerLevelsDataTable)

const PlayerLevelsDataTableEntry* PlayerLevelsDataTable::Nearest(int level) const {
    const PlayerLevelsDataTableEntry* nearest = GetValue(level);
    if (nearest) return nearest;
    const auto distance = [level](const PlayerLevelsDataTableEntry& row) {
        // Subtracts in 64 bits, since extreme levels could overflow an int. On a tie, the row
        // visited first stays.
        return std::abs(std::int64_t(row.PID) - level);
    };
    for (const auto& [pid, row] : Data)
        if (!nearest || distance(*row) < distance(*nearest)) nearest = row.get();
    return nearest;
}

}  // namespace game
