#include "engine/ui/tap_to_hurry.h"

namespace engine {

REGISTER(TapToHurry)

}  // namespace engine
