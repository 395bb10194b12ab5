#pragma once
// What the shop offers: packs of coins, gems and tickets, bundles, subscriptions, and offers for single players.

#include <functional>

#include "content/catalogue/content_data_object.h"
#include "content/catalogue/generic_conditional.h"
#include "data/records/player_pau_conversion_data.h"
#include "data/rules/feature_controller.h"
#include "engine/base/ordered_map.h"
#include "loot/reward_container.h"

namespace game {

// Coins for gems.
class ContentFreemiumData : public ContentDataObject {
    DESCRIBE(ContentFreemiumData, base(ContentDataObject))
};

class ContentRaidTicketData : public ContentDataObject {
    DESCRIBE(ContentRaidTicketData, base(ContentDataObject))
};

// Gems for money.
class ContentPremiumData : public ContentDataObject {
public:
    struct RegionAlternatives {
        int Quantity = 0;
        DESCRIBE(ContentPremiumData::RegionAlternatives, fields(Quantity))
    };

    std::string PID_STR;
    std::string ProductID;  // in the store, as the next but one
    int RealMoneyCost = 0;
    std::string CostComparisonProductID;                                       // whose price is shown beside
    engine::OrderedMap<std::string, RegionAlternatives> RegionalAlternatives;  // by code of the region

    mutable std::string CostString, OldCostString;  // from the store

    int QuantityValue() const override;  // in the player's region

    DESCRIBE(ContentPremiumData, base(ContentDataObject),
             fields(PID_STR, ProductID, RealMoneyCost, CostComparisonProductID, RegionalAlternatives))

protected:
    void OnPreProcess() override { TakePID(PID_STR); }
};

// Several things at one price.
class ContentBundleData : public ContentDataObject {
public:
    std::string PID_STR;
    std::string InterfaceSubtitle, InterfaceDescription, BundleIcon;
    std::string ProductID;  // in the store
    int RealMoneyCost = 0;
    float ValueRating = 0;
    bool IsOneTimePurchase = false;
    int OneTimePurchaseID = 0;  // who has bought one bundle with this id can't buy the others
    std::string FeatureRequired;
    RewardContainer Rewards;

    std::string Items;                                  // PIDs of what it shows; without them, those of its rewards
    std::vector<const ContentDataObject*> BundleItems;  // the same
    Feature _FeatureRequired = Feature::None;

    mutable std::string CostString;  // from the store

    DESCRIBE(ContentBundleData, base(ContentDataObject),
             fields(PID_STR, Items, InterfaceSubtitle, InterfaceDescription, ProductID, OneTimePurchaseID,
                    IsOneTimePurchase, FeatureRequired, RealMoneyCost, ValueRating, BundleIcon, Rewards))

protected:
    void OnPreProcess() override;
};

DESCRIBED_ENUM(TriggerType, GainedMonster, PlayerLevel)

// A bundle that is offered to a player for what he did.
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

// Something at once, and something each day.
class ContentDailySubscriptionData : public ContentDataObject {
public:
    std::string ProductID;  // in the store
    double Duration = 0;    // seconds
    RewardContainer InstantReward;
    std::vector<DailySubscriptionReward> DailyRewards;

    mutable std::string CostString;  // from the store

    DESCRIBE(ContentDailySubscriptionData, base(ContentDataObject),
             fields(ProductID, Duration, InstantReward, DailyRewards))
};

// What the houses sell for their own tokens.
class ContentFactionPackData : public ContentDataObject {
public:
    std::string ObjectType;
    int Type = 0;  // the same as a ZXObjectType
    unsigned ObjectID = 0;

    DESCRIBE(ContentFactionPackData, base(ContentDataObject), fields(ObjectType, ObjectID))

protected:
    void OnPreProcess() override;
};

// A bundle for players who have never paid. It is offered once a count of what they do compares with the threshold.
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
