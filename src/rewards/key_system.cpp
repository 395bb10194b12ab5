#include "rewards/key_system.h"

namespace game {

SYSTEM(KeySystem)

}  // namespace game
