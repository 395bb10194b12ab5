#pragma once
// Bundles for sale: several items at once, sold by the device's store. One kind is offered to everybody, one because of
// a creature, and one because of what the player did.

#include "data/monsters/monster_data.h"
#include "engine/ui/control_event.h"
#include "online/clock/timer_manager.h"
#include "shop/shop_item_base.h"

namespace game {

class BundleInfo;
class ContentBundleData;
class ContentPAUConversionData;
class ContentPersonalizedBundleData;

class BundleShopItem : public ShopItemBase {
public:
    const ContentBundleData* BundleData = nullptr;
    engine::ControlEvent<> AdditionalPurchaseActions;  // raised when the wait for the purchase ends, successful or not

    void Setup() override;
    void SetButtonText() override;
    void PurchaseItemInternal() override;
    void Cleanup() override;
    virtual void UpdateTimerText();
    virtual std::string DetermineTimerText() const;
    void ShowInfo();

    DESCRIBE(BundleShopItem, base(ShopItemBase),
             fields(SubtitleText, ForceShopBackgroundImage, Info, AutoHideBundleInfo),
             optional(QuantityText, CurrencyIconImage, BG, SubtitleObject, TimerObject, TimerText, ValueRating,
                      ValueRatingText),
             stored(AdditionalPurchaseActions, "purchased"), method(ShowInfo))

protected:
    void StartTimer();
    void StopTimer();
    bool HasTimer() const { return bool(BundleHandle); }
    void Vanish();  // hides an offer that has ended; a PassingBundleShopItem looks for the next offer instead
    void HandleTransactionComplete(const TransactionEventArgs& args);

    engine::Ref<engine::Image> BG;
    engine::Ref<engine::Object> SubtitleObject, TimerObject, ValueRating;
    engine::Ref<engine::Text> SubtitleText, TimerText, ValueRatingText;
    bool ForceShopBackgroundImage = false, AutoHideBundleInfo = false;
    engine::Ref<BundleInfo> Info;  // on the item itself; ShowInfo() uses that of the market

private:
    TimerManager::TimerHandle BundleHandle;
};

// A bundle that is offered only to some players, for a limited time. Then the next one of this kind takes its place, if
// there is one.
class PassingBundleShopItem : public BundleShopItem {
public:
    void UpdateTimerText() override;
    std::string DetermineTimerText() const override;

    DESCRIBE(PassingBundleShopItem, base(BundleShopItem))

protected:
    virtual double TimeLeft() const = 0;
};

// An offer for one of the player's creatures.
class PersonalizedBundleShopItem final : public PassingBundleShopItem {
public:
    void GetShopItemData() override;
    void Setup() override;
    void CheckLoadingDone() override;
    void Cleanup() override;
    void ShowMonsterInfo();

    DESCRIBE(PersonalizedBundleShopItem, base(PassingBundleShopItem), fields(MonsterRoot),
             optional(TargetGrade, GoalGrade), method(ShowMonsterInfo))

private:
    engine::Routine LoadMonster(std::shared_ptr<const MonsterData> monsterData);
    void UnloadMonster();
    std::shared_ptr<MonsterData> Monster() const;
    double TimeLeft() const override;

    const ContentPersonalizedBundleData* PersonalizedBundleData = nullptr;
    engine::Ref<engine::Object> MonsterRoot, model_;
    bool MonsterLoaded = false;
    engine::Ref<engine::Image> TargetGrade, GoalGrade;
};

class LastBundleOfferShopItem final : public PassingBundleShopItem {
public:
    void GetShopItemData() override;
    void Setup() override;

    DESCRIBE(LastBundleOfferShopItem, base(PassingBundleShopItem), optional(SubtitleText, ItemIconImage))

private:
    double TimeLeft() const override;

    const ContentPAUConversionData* conversionContent = nullptr;
    double seenTime = 0;
};

}  // namespace game
