#pragma once
// Gives the player rewards, and takes prices: coins, items, keys, experience. Creatures and incubators can't be taken.
//
//   reply.Rewards = co_await DevServerRewards::ApplyRewards(player, rolled);
//   co_await DevServerRewards::ApplyReward(player, {.RewardType = ZXObjectType::Key, .Quantity = -1});

#include "content/catalogue/reward_data.h"
#include "content/types/vocabulary.h"
#include "server/core/player_records.h"

namespace game {

class ContentMonsterData;

class DevServerRewards {
public:
    // Apply the rewards in their order, and return them for the reply, with the ids of new creatures and incubators. A
    // price, which has a negative quantity, is taken even if the player can't afford it: check that first.
    static engine::Async<std::vector<RewardData>> ApplyRewards(PlayerRecords player, std::vector<RewardData> rewards);
    static engine::Async<RewardData> ApplyReward(PlayerRecords player, RewardData reward);

    // Logs with Stats that the player has got a creature. This can start an offer for it.
    static void CountMonster(const std::string& userID, const ContentMonsterData& species, MonsterGrade grade);

private:
    static engine::Async<void> AddMonsterToken(PlayerRecords player, RewardData reward);
    static engine::Async<void> AddBooster(PlayerRecords player, RewardData reward);
    static engine::Async<void> AddPlayerXP(PlayerRecords player, RewardData reward);
    static engine::Async<void> AddPlayerTrophies(PlayerRecords player, RewardData reward);
    static engine::Async<void> AddKey(PlayerRecords player, RewardData reward);
    static engine::Async<RewardData> AddPlayerIncubator(PlayerRecords player, RewardData reward);
    static engine::Async<RewardData> AddMonster(PlayerRecords player, RewardData reward);
};

}  // namespace game
