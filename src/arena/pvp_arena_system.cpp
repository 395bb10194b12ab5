#include "arena/pvp_arena_system.h"

namespace game {

SYSTEM(PvPArenaSystem)

}  // namespace game
