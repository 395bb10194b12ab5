#include "monsters/progression/incubator_system.h"

namespace game {

SYSTEM(IncubatorSystem)

}  // namespace game
