#pragma once
// One of today's things. Each can be had once; then there is a gap where it stood.

#include "data/records/daily_store_item_data.h"
#include "shop/ads.h"
#include "shop/shop_item_base.h"

namespace game {

class MonsterCoin;

class DailyStoreItem final : public ShopItemBase, public IAdListener {
public:
    int DailyIndex = 0;  // its place among today's offers

    void GetShopItemData() override {}  // today's offers are no records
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
    engine::Ref<engine::Object> NewToday;    // while it costs nothing
    engine::Ref<engine::Button> GiftButton;  // then it stands in place of the price
    engine::Ref<engine::Image> PurchasedItemIcon, BG;
    engine::Ref<engine::Object> Card;  // all that is there until it is sold
    DailyStoreItemData Item, wanted_;
    bool IsItemShown = false;  // the last time that it was shown, it wasn't sold yet
};

}  // namespace game
