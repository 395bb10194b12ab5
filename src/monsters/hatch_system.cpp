#include "monsters/hatch_system.h"

namespace game {

SYSTEM(HatchSystem)

}  // namespace game
