#include "arena/pvp_battle_data.h"

namespace game {

SYSTEM(PvPBattleData)

}  // namespace game
