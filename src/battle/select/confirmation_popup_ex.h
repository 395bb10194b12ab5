#pragma once
// A pop-up that asks the player to confirm a purchase, and shows what is for sale.

#include "shop/purchase_confirmation.h"

namespace game {

class ConfirmationPopupEx final : public PurchaseConfirmation {
public:
    engine::Ref<engine::Image> Icon;
    engine::Ref<engine::Text> IconInfo;
    void SetExtraDetails(const engine::Sprite& itemIcon, const std::string& itemName);

    DESCRIBE(ConfirmationPopupEx, base(PurchaseConfirmation), fields(Icon, IconInfo))
};

}  // namespace game
