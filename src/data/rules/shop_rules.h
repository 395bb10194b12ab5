#pragma once
// Rules for purchases that last for a while: boosters, and subscriptions with daily rewards.

#include <vector>

#include "content/catalogue/reward_data.h"
#include "content/types/vocabulary.h"

namespace game {

class ContentDailySubscriptionData;
struct DailySubscriptionReward;

// Functions that need a booster or subscription throw std::out_of_range if the catalogue doesn't have it.
namespace UtilityMethods {

BoosterType GetBoosterType(unsigned PID);  // None if there is no such booster
// These use the first booster of the type.
unsigned GetBoosterPID(BoosterType boosterType);
float GetActivateBoosterEffectValue(BoosterType boosterType);
// Multiplies the coins, or the mana stones, among the rewards of a battle. Returns false if there are none.
bool ApplyBooster(std::vector<RewardData>& rewards, BoosterType boosterType);

// Each range of days has a reward. Days after the last range get that of the last range.
const DailySubscriptionReward& GetDailyReward(unsigned PID, int day);
std::vector<RewardData> GetDailyRewards(const ContentDailySubscriptionData& data, int day);

}  // namespace UtilityMethods
}  // namespace game
