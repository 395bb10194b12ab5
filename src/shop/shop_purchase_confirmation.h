#pragma once
// A question about an item, mostly before a purchase. Shows a picture of the item, its quantity, a description and, if
// wanted, how much the player has of the currency.

#include "shop/purchase_confirmation.h"

namespace game {

class ContentGachaData;
class ContentMonsterData;
class EggInfoItem;
class GachaDropRatePanel;
class MonsterCoin;

class ShopPurchaseConfirmation final : public PurchaseConfirmation {
public:
    engine::Ref<engine::Image> ItemImage, CurrencyIcon;
    engine::Ref<engine::Text> ItemNameText, QuantityAmount, ItemDescription, CurrencyText;
    engine::Ref<engine::Object> Currency;     // shows how much the player has of the price's currency
    engine::Ref<engine::Object> ItemBGGroup;  // behind the picture
    engine::Ref<MonsterCoin> Token;
    engine::Ref<engine::Image> MonsterItem;
    engine::Ref<game::GachaDropRatePanel> GachaDropRatePanel;
    engine::Ref<game::EggInfoItem> EggInfoItem;

    // showCurrency: shows how much the player has of the price's currency. Call SetCurrencyType() before.
    void SetShopItemDetails(const engine::Sprite& itemIcon, const std::string& itemName,
                            const std::string& itemQuantity, bool showCurrency, const std::string& description);
    // Also shows the odds of the hatchery. gachaPids must contain its PID.
    void SetShopItemDetails(const engine::Sprite& itemIcon, const std::string& itemName,
                            const std::string& itemQuantity, const ContentGachaData& gachaData,
                            const std::vector<unsigned>& gachaPids, bool showCurrency, const std::string& description);
    // For a creature or its token. If monsterTokenData is null: for the wild token of a rarity.
    void SetShopItemDetails(int type, const ContentMonsterData* monsterTokenData, int rarityTokenData,
                            const std::string& itemName, const std::string& itemQuantity, bool showCurrency,
                            const std::string& description);
    // Also shows how likely each rarity is for the creature in this egg. Call SetShopItemDetails() before.
    void ShowChances(unsigned eggPID);

    DESCRIBE(ShopPurchaseConfirmation, base(PurchaseConfirmation),
             fields(ItemImage, CurrencyIcon, ItemNameText, QuantityAmount, ItemDescription, CurrencyText, Currency,
                    EggInfoItem),
             optional(ItemBGGroup, Token, MonsterItem, GachaDropRatePanel))

private:
    void SetGenericDetails(const std::string& itemName, const std::string& itemQuantity, bool showCurrency,
                           const std::string& description);
};

}  // namespace game
