#pragma once
// The daily wheel in the market. Says whether a turn is free or costs an ad, or when the next one is free.

#include "online/clock/timer_manager.h"
#include "shop/shop_item_base.h"

namespace game {

class DailyBonusItem final : public ShopItemBase {
public:
    void GetShopItemData() override {}
    void Setup() override;
    void Cleanup() override;
    void PurchaseItemInternal() override;

    DESCRIBE(DailyBonusItem, base(ShopItemBase), fields(BonusPanel, NextFreeText),
             optional(ItemIconImage, QuantityText, CurrencyIconImage))

private:
    void Refresh();

    engine::Ref<engine::Object> BonusPanel;  // shown while the wheel can be turned
    engine::Ref<engine::Text> NextFreeText;
    TimerManager::TimerHandle CountdownTimer;
};

}  // namespace game
