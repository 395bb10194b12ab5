#pragma once
// Rewards as content files write them: "SoftCurrency,100|Egg,1,572465059".

#include <string>
#include <string_view>
#include <vector>

#include "engine/base/not_built.h"
#include "rewards/reward_data.h"

namespace game::UtilityMethods {

inline std::vector<RewardData> GetRewardsFromString(std::string_view str, RewardSourceType, const std::string&) {
    if (!str.empty()) NOT_BUILT("rewards are not read from their texts");
    return {};
}

}  // namespace game::UtilityMethods
