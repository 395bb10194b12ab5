#include "shop/shop_user_interface.h"

namespace game {

SYSTEM(ShopUserInterface)

}  // namespace game
