#pragma once
// The question before a purchase: a picture of what is for sale, how many, what it does, and what the player has to pay
// with.

#include "shop/purchase_confirmation.h"

namespace game {

class ShopPurchaseConfirmation final : public PurchaseConfirmation {
public:
    engine::Ref<engine::Image> ItemImage, CurrencyIcon;
    engine::Ref<engine::Text> ItemNameText, QuantityAmount, ItemDescription, CurrencyText;
    engine::Ref<engine::Object> Currency;  // what he has of it

    // The currency is that of the price, which is set already.
    void SetShopItemDetails(const engine::Sprite& itemIcon, const std::string& itemName,
                            const std::string& itemQuantity, bool showCurrency, const std::string& description);

    DESCRIBE(ShopPurchaseConfirmation, base(PurchaseConfirmation),
             fields(ItemImage, CurrencyIcon, ItemNameText, QuantityAmount, ItemDescription, CurrencyText, Currency))
};

}  // namespace game
