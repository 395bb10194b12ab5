#pragma once
// What comes after a victory. The battle fills it, shows it, and waits until the server has answered.

#include <memory>
#include <string>
#include <vector>

#include "core/state/states.h"
#include "data/vocabulary.h"
#include "engine/core/object.h"
#include "rewards/reward_data.h"

namespace game {

struct BattleTableEntry;

class IPostBattleScreen {
public:
    virtual ~IPostBattleScreen() = default;
    engine::Ref<engine::Object> Root;    // what is seen of it
    bool MBattleResultReceived = false;  // the rewards are the player's

    virtual void Preload() {}
    virtual void Initialise(std::vector<RewardData> levelUpRewards, std::string rewardChest,
                            std::vector<RewardData> commonRewards, bool luckyChestRoll,
                            std::shared_ptr<BattleTableEntry> battleData, BattleTier difficulty) = 0;
    virtual void ShowResults(int medalLevel) = 0;  // 0 to 2
    virtual void ShowSkip(bool show) {}
};

}  // namespace game
