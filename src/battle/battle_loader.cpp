#include "battle/battle_loader.h"

namespace game {

SYSTEM(BattleLoader)

}  // namespace game
