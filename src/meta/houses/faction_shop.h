#pragma once
// The shelf of the player's house: what it sells for its own tokens.

#include "shop/shop.h"
#include "shop/shop_item_base.h"

namespace game {

class ContentFactionPackData;

class FactionPackShopItem final : public ShopItemBase {
public:
    void Setup() override;
    std::string TooltipDesc() const override;
    void ShowInfo();  // what it is; of a creature, who
    void OnPurchaseConfirmed() override;

    DESCRIBE(FactionPackShopItem, base(ShopItemBase), method(ShowInfo))

private:
    void SendHome(const TransactionEventArgs& args);

    const ContentFactionPackData* FactionPackData = nullptr;
};

class FactionShopPopup final : public engine::Component {
public:
    void Show();

    void OnEnable() override;
    void OnDisable() override;

    DESCRIBE(FactionShopPopup, base(engine::Component), method(Show))

private:
    void ShowPurse();
};

}  // namespace game
