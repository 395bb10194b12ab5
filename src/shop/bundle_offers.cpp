#include "shop/bundle_offers.h"

namespace game {

SYSTEM(PAUConversionSystem)
SYSTEM(PersonalizedBundleSystem)
SYSTEM(BundleLastChanceSystem)

}  // namespace game
