#include "content/tables/player_levels_data_table.h"

namespace game {

SYSTEM(PlayerLevelsDataTable)

}  // namespace game
