#include "meta/houses/conversion_system.h"

namespace game {

SYSTEM(ConversionSystem)

}  // namespace game
