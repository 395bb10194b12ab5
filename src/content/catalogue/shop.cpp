/*
 * Turns the texts of shop records into values that the game can use: names into enum values and
 * object types, and lists of PIDs into pointers to records. It also picks the quantity of a gem
 * pack for the player's region.
 */
#include "content/catalogue/shop.h"

#include "content/catalogue/content_layer.h"
#include "content/localisation/localise.h"
#include "content/types/object_type.h"
#include "content/util/parsing.h"
#include "data/layer/data_layer.h"

namespace game {

REGISTER(ContentFreemiumData, ContentRaidTicketData, ContentPremiumData, ContentBundleData,
         ContentPersonalizedBundleData, ContentShopPackData, ContentDailySubscriptionData, ContentFactionPackData,
         ContentPAUConversionData)

int ContentPremiumData::QuantityValue() const {
    // Without a data layer the region isn't known, so the general quantity applies, as it does for
    // regions without an entry.
    if (DataLayer::IsNull()) return Quantity;
    const RegionAlternatives* alternative = RegionalAlternatives.Find(DataLayer::Instance()->UserRegion);
    return alternative ? alternative->Quantity : Quantity;
}

void ContentBundleData::OnPreProcess() {
    TakePID(PID_STR);
    Items = BarsForLineBreaks(Items);
    std::string shown = Items;
    if (shown.empty() && Rewards.RewardType == RewardType::Rolltable) shown = BarsForLineBreaks(Rewards.Reward);
    // PIDs without a record are skipped, so BundleItems can be shorter than the list. Items stays
    // empty if the list came from Rewards.
    for (const unsigned pid : UtilityMethods::SplitToUInts(shown, '|'))
        if (const ContentDataObject* item = ContentLayer::GetDataObject(pid)) BundleItems.push_back(item);
    InterfaceDescription = LocaliseOr(InterfaceDescription);
    _FeatureRequired = engine::ParseEnum(FeatureRequired, Feature::None);
}

void ContentFactionPackData::OnPreProcess() {
    Type = ZXObjectType::FromString(ObjectType);
}

void ContentPAUConversionData::OnPreProcess() {
    _Condition = engine::ParseEnum(Condition, PAUConversionCondition::Invalid);
    _Operator = engine::ParseEnum(Operator, ConditionalOperator::GreaterThanOrEqual);
}

}  // namespace game
