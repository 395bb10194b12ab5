#pragma once
// One of today's offers. Each can be bought once; then its place is shown as sold.

#include "data/records/daily_store_item_data.h"
#include "shop/ads.h"
#include "shop/shop_item_base.h"

namespace game {

class MonsterCoin;

class DailyStoreItem final : public ShopItemBase, public IAdListener {
public:
    int DailyIndex = 0;  // position among today's offers

    void GetShopItemData() override {}  // Setup() does this, when today's offers are known
    void Setup() override;
    void PurchaseItemInternal() override;
    std::string TooltipDesc() const override;
    void ShowInfo();
    bool CheckAdsReady() const { return Ads::Instance()->IsReady(AdPlacementId); }
    virtual void OnDailyPurchaseConfirmed();

    void OnAdLoaded() override;
    void OnAdFinished(AdFinishedResult result, const std::string& errorMsg) override;
    void OnDestroy() override;

    DESCRIBE(DailyStoreItem, base(ShopItemBase),
             fields(DailyIndex, MonsterCoins, Purchased, PurchasedItemIcon, BG, Card, NewToday, GiftButton),
             method(ShowInfo))

private:
    std::string NameOfReward() const;

    std::vector<engine::Ref<MonsterCoin>> MonsterCoins;
    engine::Ref<engine::Object> Purchased;
    engine::Ref<engine::Object> NewToday;    // shown on a free offer until the player takes it
    engine::Ref<engine::Button> GiftButton;  // replaces ButtonComponent if the offer is free
    engine::Ref<engine::Image> PurchasedItemIcon, BG;
    engine::Ref<engine::Object> Card;  // everything that is shown until the offer is sold
    DailyStoreItemData Item;           // the offer in this place
    DailyStoreItemData wanted_;        // the offer that the player has tapped
    bool IsItemShown = false;          // the offer hadn't been sold yet at the last Setup()
};

}  // namespace game
