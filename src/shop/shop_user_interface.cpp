#include "shop/shop_user_interface.h"

#include "shop/purchase_confirmation.h"
#include "ui/frame/pop_up_handler.h"

namespace game {

SYSTEM(ShopUserInterface)

PurchaseConfirmation* ShopUserInterface::ShowPurchaseConfirmation(const engine::Sprite&, const std::string& itemName,
                                                                  const std::string& purchaseCost,
                                                                  const std::string& quantity, int costType,
                                                                  const std::string& description, bool) {
    const std::string title = quantity.empty() || quantity == "x1" ? itemName : itemName + " " + quantity;
    return PopUpHandler::Instance()->RequestPopUp(PopUpHandler::PopUpType::ShopPurchaseConfirmation, title, description,
                                                  purchaseCost, costType, true);
}

}  // namespace game
