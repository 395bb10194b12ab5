#include "battle/battle_select_view.h"

namespace game {

SYSTEM(BattleSelectView)

}  // namespace game
