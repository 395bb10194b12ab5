/*
 * Looks up boosters and subscription rewards in the content, and applies a booster to a list of
 * rewards. A booster type is resolved to its record first, and the PID or effect value is then
 * read from that. A day's reward comes from the band of days it falls in, whether the caller has
 * the subscription's PID or the subscription itself.
 */
#include "data/rules/shop_rules.h"

#include "content/catalogue/items.h"
#include "content/catalogue/shop.h"
#include "content/types/object_type.h"
#include "data/rules/lookup.h"
#include "engine/base/number.h"

namespace game::UtilityMethods {
namespace {

const ContentBoosterData& Booster(BoosterType type) {
    if (const auto* found = FirstRecord<ContentBoosterData>([&](const auto& booster) { return booster.Type == type; }))
        return *found;
    throw std::out_of_range("There is no booster " + std::string(engine::EnumName(type)));
}

const DailySubscriptionReward& RewardOfDay(const ContentDailySubscriptionData& subscription, int day) {
    return BandOf(subscription.DailyRewards, day, &DailySubscriptionReward::FromDay, &DailySubscriptionReward::TillDay);
}

}  // namespace

BoosterType GetBoosterType(unsigned PID) {
    const auto* booster = ContentLayer::GetDataObject<ContentBoosterData>(PID);
    return booster ? booster->Type : BoosterType::None;
}
unsigned GetBoosterPID(BoosterType boosterType) {
    return Booster(boosterType).PID;
}
float GetActivateBoosterEffectValue(BoosterType boosterType) {
    return Booster(boosterType).EffectValue;
}

bool ApplyBooster(std::vector<RewardData>& rewards, BoosterType boosterType) {
    // Any type other than GoldFromBattle selects mana stones.
    const int kind = boosterType == BoosterType::GoldFromBattle ? ZXObjectType::SoftCurrency : ZXObjectType::ManaStone;
    bool any = false;
    for (RewardData& reward : rewards) {
        if (reward.RewardType != kind) continue;
        // The effect value becomes a whole number before the multiplication: a quantity of 30 with
        // an effect of 2.0 gives 60. The lookup runs only for a matching reward, so without one a
        // missing booster doesn't throw.
        reward.Quantity *= engine::ToInt(GetActivateBoosterEffectValue(boosterType));
        reward.AppliedBoosterType = boosterType;
        any = true;
    }
    return any;
}

const DailySubscriptionReward& GetDailyReward(unsigned PID, int day) {
    return RewardOfDay(Record<ContentDailySubscriptionData>(PID), day);
}
std::vector<RewardData> GetDailyRewards(const ContentDailySubscriptionData& data, int day) {
    return RewardOfDay(data, day).DailyReward.GetRewards(RewardSourceType::DailySubscription);
}

}  // namespace game::UtilityMethods
