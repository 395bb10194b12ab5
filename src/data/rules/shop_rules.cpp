#include "data/rules/shop_rules.h"

#include "content/catalogue/items.h"
#include "content/catalogue/shop.h"
#include "data/rules/lookup.h"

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
    return Record<ContentBoosterData>(PID).Type;
}
unsigned GetBoosterPID(BoosterType boosterType) {
    return Booster(boosterType).PID;
}
float GetActivateBoosterEffectValue(BoosterType boosterType) {
    return Booster(boosterType).EffectValue;
}

const DailySubscriptionReward& GetDailyReward(unsigned PID, int day) {
    return RewardOfDay(Record<ContentDailySubscriptionData>(PID), day);
}
std::vector<RewardData> GetDailyRewards(const ContentDailySubscriptionData& data, int day) {
    return RewardOfDay(data, day).DailyReward.GetRewards(RewardSourceType::DailySubscription);
}

}  // namespace game::UtilityMethods
