#pragma once
// The shop of the player's house. Its prices are in tokens, which creatures bring when they move in.

#include "shop/shop_item_base.h"

namespace game {

class ContentFactionPackData;

class FactionPackShopItem final : public ShopItemBase {
public:
    void Setup() override;
    std::string TooltipDesc() const override;
    void ShowInfo();  // describes the item; for a creature, shows its details

    DESCRIBE(FactionPackShopItem, base(ShopItemBase), method(ShowInfo))

private:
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
