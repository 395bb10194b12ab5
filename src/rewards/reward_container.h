#pragma once
// Rewards as content defines them: written out, or as the name of a loot table to roll.

#include <optional>
#include <vector>

#include "engine/base/not_built.h"
#include "rewards/reward_data.h"

namespace game {

// A reward text, or the name of a loot table that is rolled, or one that only tells what there is to win.
DESCRIBED_ENUM(RewardType, RewardString, Rollable, Rolltable)

// How long the rewards stay with the player, where it isn't as long as others of their kind.
struct ExpiryOverrideData {
    bool CanExpire = false;
    double ExpiryTime = 1209600;  // seconds
    DESCRIBE(ExpiryOverrideData, fields(CanExpire, ExpiryTime))
};

class RewardContainer {
public:
    game::RewardType RewardType = game::RewardType::RewardString;
    std::string Reward;
    std::string RewardChest;  // in which they are shown
    std::optional<ExpiryOverrideData> expiryOverrideData;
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

    DESCRIBE(RewardContainer, fields(RewardType, Reward, RewardChest, expiryOverrideData))
};

}  // namespace game
