#pragma once
// Rewards as content defines them: written out, or as the name of a loot table to roll.

#include <vector>

#include "engine/base/not_built.h"
#include "rewards/reward_data.h"

namespace game {

class RewardContainer {
public:
    std::string Reward;
    std::vector<RewardData> CachedRewards;  // the text, once it has been read

    std::vector<RewardData> GetRewards(RewardSourceType rewardSource, const std::string& rewardSourceData = {}) const {
        if (CachedRewards.empty() && !Reward.empty()) NOT_BUILT("rewards are not read from their texts");
        std::vector<RewardData> rewards = CachedRewards;
        for (RewardData& reward : rewards) {
            reward.TrackingSource = rewardSource;
            reward.TrackingSourceData = rewardSourceData;
        }
        return rewards;
    }

    DESCRIBE(RewardContainer, fields(Reward))
};

}  // namespace game
