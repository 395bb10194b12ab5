#include "shop/ads.h"

namespace game {

SYSTEM(Ads)

}  // namespace game
