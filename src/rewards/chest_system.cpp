#include "rewards/chest_system.h"

namespace game {

SYSTEM(ChestSystem)

}  // namespace game
