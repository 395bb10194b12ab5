#pragma once
// What the shop offers: packs of coins, gems and tickets, bundles, subscriptions, and offers for individual players.

#include <functional>

#include "content/catalogue/content_data_object.h"
#include "content/catalogue/generic_conditional.h"
#include "data/records/player_pau_conversion_data.h"
#include "data/rules/feature_controller.h"
#include "engine/base/ordered_map.h"
#include "loot/reward_container.h"

namespace game {

// Coins that are sold for gems.
class ContentFreemiumData : public ContentDataObject {
    DESCRIBE(ContentFreemiumData, base(ContentDataObject))
};

class ContentRaidTicketData : public ContentDataObject {
    DESCRIBE(ContentRaidTicketData, base(ContentDataObject))
};

// Gems that are sold for real money.
class ContentPremiumData : public ContentDataObject {
public:
    struct RegionAlternatives {
        int Quantity = 0;
        DESCRIBE(ContentPremiumData::RegionAlternatives, fields(Quantity))
    };

    std::string PID_STR;
    std::string ProductID;  // id in the device's store
    int RealMoneyCost = 0;
    std::string CostComparisonProductID;  // another product in the store, whose price is shown for comparison
    engine::OrderedMap<std::string, RegionAlternatives> RegionalAlternatives;  // by region code

    mutable std::string CostString, OldCostString;  // price texts from the device's store

    int QuantityValue() const override;  // in the player's region

    DESCRIBE(ContentPremiumData, base(ContentDataObject),
             fields(PID_STR, ProductID, RealMoneyCost, CostComparisonProductID, RegionalAlternatives))

protected:
    void OnPreProcess() override { TakePID(PID_STR); }
};

// Several items for one price.
class ContentBundleData : public ContentDataObject {
public:
    std::string PID_STR;
    std::string InterfaceSubtitle, InterfaceDescription, BundleIcon;
    std::string ProductID;  // id in the device's store
    int RealMoneyCost = 0;
    float ValueRating = 0;
    bool IsOneTimePurchase = false;
    int OneTimePurchaseID = 0;  // of the one-time purchases with the same id, a player can buy only one
    std::string FeatureRequired;
    RewardContainer Rewards;

    // PIDs of the items in the bundle. If this is empty, and Rewards has the type Rolltable, Rewards lists them.
    std::string Items;
    std::vector<const ContentDataObject*> BundleItems;  // the records of these items
    Feature _FeatureRequired = Feature::None;

    mutable std::string CostString;  // price text from the device's store

    DESCRIBE(ContentBundleData, base(ContentDataObject),
             fields(PID_STR, Items, InterfaceSubtitle, InterfaceDescription, ProductID, OneTimePurchaseID,
                    IsOneTimePurchase, FeatureRequired, RealMoneyCost, ValueRating, BundleIcon, Rewards))

protected:
    void OnPreProcess() override;
};

DESCRIBED_ENUM(TriggerType, GainedMonster, PlayerLevel)  // PlayerLevel never triggers anything

// A bundle that is offered when the player gets a certain creature of TargetGrade, or promotes it to that grade.
class ContentPersonalizedBundleData : public ContentBundleData {
public:
    TriggerType Trigger = TriggerType::GainedMonster;
    unsigned MonsterPID = 0;
    bool CanRepeat = false;
    MonsterGrade TargetGrade{}, GoalGrade{};
    std::string PopupHeading;
    double Duration = 0;  // seconds
    MultiConditional Conditional;

    DESCRIBE(ContentPersonalizedBundleData, base(ContentBundleData),
             fields(Trigger, MonsterPID, CanRepeat, TargetGrade, GoalGrade, PopupHeading, Duration, Conditional))
};

class ContentShopPackData : public ContentDataObject {
public:
    RewardContainer ItemsInPack;
    DESCRIBE(ContentShopPackData, base(ContentDataObject), fields(ItemsInPack))
};

struct DailySubscriptionReward {
    int FromDay = 0, TillDay = 0;
    RewardContainer DailyReward;
    DESCRIBE(DailySubscriptionReward, fields(FromDay, TillDay, DailyReward))
};

// Gives one reward immediately, and another one every day.
class ContentDailySubscriptionData : public ContentDataObject {
public:
    std::string ProductID;  // id in the device's store
    double Duration = 0;    // seconds
    RewardContainer InstantReward;
    std::vector<DailySubscriptionReward> DailyRewards;

    mutable std::string CostString;  // price text from the device's store

    DESCRIBE(ContentDailySubscriptionData, base(ContentDataObject),
             fields(ProductID, Duration, InstantReward, DailyRewards))
};

// What the houses sell for their own tokens.
class ContentFactionPackData : public ContentDataObject {
public:
    std::string ObjectType;
    int Type = 0;  // ObjectType as a ZXObjectType
    unsigned ObjectID = 0;

    DESCRIBE(ContentFactionPackData, base(ContentDataObject), fields(ObjectType, ObjectID))

protected:
    void OnPreProcess() override;
};

// A bundle that is offered when "Condition Operator Threshold" is true. Condition names a counter, such as the player's
// sessions. With NPAU, the bundle is only for players who have never paid, otherwise only for those who have.
class ContentPAUConversionData : public ContentDataObject {
public:
    std::string Condition, Operator;
    int Threshold = 0;
    bool NPAU = false;
    unsigned BundlePID = 0, PrerequisiteBundlePID = 0;
    double Duration = 0;  // seconds

    PAUConversionCondition _Condition = PAUConversionCondition::Invalid;
    ConditionalOperator _Operator = ConditionalOperator::GreaterThanOrEqual;

    mutable std::function<void()> OnContentClosed;

    DESCRIBE(ContentPAUConversionData, base(ContentDataObject),
             fields(Condition, Operator, Threshold, NPAU, BundlePID, PrerequisiteBundlePID, Duration))

protected:
    void OnPreProcess() override;
};

}  // namespace game
