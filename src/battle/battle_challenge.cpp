#include "battle/battle_challenge.h"

namespace game {

SYSTEM(BattleChallenges)

}  // namespace game
