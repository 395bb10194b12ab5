#pragma once
// The picture and texts for a reward in the stash: what it is, how much of it, and the message that came with it, or
// else what it is good for.

#include <string>

#include "engine/draw/sprite.h"

namespace game {

class PendingRewardsData;
struct RewardData;

struct StashedReward {
    engine::Sprite RewardIcon;
    std::string RewardTitle, RewardValue, Description;
    bool IsRewardEgg = false;  // an egg, or a ticket for a hatchery

    explicit StashedReward(const PendingRewardsData& rewardData);

    static std::string TimeTillExpiry(const RewardData& reward);  // localised; empty if it is never removed

private:
    void SetReward(const RewardData& reward);
    void SetMessage(const PendingRewardsData& rewardData);
};

}  // namespace game
