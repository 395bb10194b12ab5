#include "monsters/progression/enhance_system.h"

#include "monsters/monster_data.h"

namespace game {

SYSTEM(EnhanceSystem)

}  // namespace game
