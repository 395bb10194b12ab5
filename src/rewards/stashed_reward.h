#pragma once
// How a reward is shown that waits in the stash: its picture, what it is, how much of it, and why it is there.

#include <string>

#include "engine/draw/sprite.h"

namespace game {

class PendingRewardsData;
struct RewardData;

struct StashedReward {
    engine::Sprite RewardIcon;
    std::string RewardTitle, RewardValue, Description;
    bool IsRewardEgg = false;  // an egg, or something that lets one hatch

    explicit StashedReward(const PendingRewardsData& rewardData);

    static std::string TimeTillExpiry(const RewardData& reward);  // for the player to read; empty when it stays

private:
    void SetReward(const RewardData& reward);
    void SetMessage(const PendingRewardsData& rewardData);
};

}  // namespace game
