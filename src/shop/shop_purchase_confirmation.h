#pragma once
// The question before a purchase: a picture of what is for sale, how many, what it does, and what the player has to pay
// with. His purse shows above it.

#include "shop/purchase_confirmation.h"

namespace game {

class ContentGachaData;
class ContentMonsterData;
class GachaDropRatePanel;
class MonsterCoin;

class ShopPurchaseConfirmation final : public PurchaseConfirmation {
public:
    engine::Ref<engine::Image> ItemImage, CurrencyIcon;
    engine::Ref<engine::Text> ItemNameText, QuantityAmount, ItemDescription, CurrencyText;
    engine::Ref<engine::Object> Currency;     // what he has of it
    engine::Ref<engine::Object> ItemBGGroup;  // behind the picture
    engine::Ref<MonsterCoin> Token;
    engine::Ref<engine::Image> MonsterItem;
    engine::Ref<game::GachaDropRatePanel> GachaDropRatePanel;

    // The currency is that of the price, which is set already.
    void SetShopItemDetails(const engine::Sprite& itemIcon, const std::string& itemName,
                            const std::string& itemQuantity, bool showCurrency, const std::string& description);
    // With the odds of these hatcheries.
    void SetShopItemDetails(const engine::Sprite& itemIcon, const std::string& itemName,
                            const std::string& itemQuantity, const ContentGachaData& gachaData,
                            const std::vector<unsigned>& gachaPids, bool showCurrency, const std::string& description);
    // A creature, or its token; without a creature, the wild token of a rarity.
    void SetShopItemDetails(int type, const ContentMonsterData* monsterTokenData, int rarityTokenData,
                            const std::string& itemName, const std::string& itemQuantity, bool showCurrency,
                            const std::string& description);

    DESCRIBE(ShopPurchaseConfirmation, base(PurchaseConfirmation),
             fields(ItemImage, CurrencyIcon, ItemNameText, QuantityAmount, ItemDescription, CurrencyText, Currency,
                    ItemBGGroup, Token, MonsterItem, GachaDropRatePanel))

private:
    void SetGenericDetails(const std::string& itemName, const std::string& itemQuantity, bool showCurrency,
                           const std::string& description);
};

}  // namespace game
