#pragma once
// What players buy that works for a while: boosters, and subscriptions with something for each day.

#include <vector>

#include "content/catalogue/reward_data.h"
#include "content/types/vocabulary.h"

namespace game {

class ContentDailySubscriptionData;
struct DailySubscriptionReward;

// All but the first throw std::out_of_range for what the catalogue doesn't have.
namespace UtilityMethods {

BoosterType GetBoosterType(unsigned PID);  // None where there is no such booster
// Of the first booster of its type.
unsigned GetBoosterPID(BoosterType boosterType);
float GetActivateBoosterEffectValue(BoosterType boosterType);
// Multiplies all coins, or all mana stones, among what a battle gives. False when there are none.
bool ApplyBooster(std::vector<RewardData>& rewards, BoosterType boosterType);

// Days beyond the last ones get what the last ones get.
const DailySubscriptionReward& GetDailyReward(unsigned PID, int day);
std::vector<RewardData> GetDailyRewards(const ContentDailySubscriptionData& data, int day);

}  // namespace UtilityMethods
}  // namespace game
