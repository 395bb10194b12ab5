#include "shop/shop_purchase_confirmation.h"

#include "content/catalogue/currency_icon_table.h"
#include "data/layer/data_layer.h"
#include "data/records/user_currency_data.h"
#include "engine/base/text.h"
#include "ui/optional_parts.h"

namespace game {

REGISTER(ShopPurchaseConfirmation)

void ShopPurchaseConfirmation::SetShopItemDetails(const engine::Sprite& itemIcon, const std::string& itemName,
                                                  const std::string& itemQuantity, bool showCurrency,
                                                  const std::string& description) {
    SetPicture(ItemImage, itemIcon);
    SetWords(ItemNameText, itemName);
    SetWords(QuantityAmount, itemQuantity);
    SetWords(ItemDescription, description);
    SetShown(ItemDescription, !description.empty());
    SetShown(MsgText, description.empty());
    SetShown(Currency, showCurrency);
    if (!showCurrency) return;
    SetWords(CurrencyText, engine::ToText(DataLayer::Instance()->UserCurrencyData->GetCurrency(CurrencyType(), 0)));
    SetPicture(CurrencyIcon, CurrencyIconTable::Instance()->GetCurrencyIcon(CurrencyType(), 0));
}

}  // namespace game
