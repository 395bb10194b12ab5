#include "shop/shop.h"

namespace game {

SYSTEM(Shop)
SYSTEM(ShopInitializationFailPopUp)

}  // namespace game
