#include "monsters/upgrade_system.h"

namespace game {

SYSTEM(UpgradeSystem)

}  // namespace game
