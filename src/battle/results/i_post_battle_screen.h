#pragma once
// What comes after a victory, as the fight sees it: it fills the screen, shows it, and waits until the server has
// answered. The story and the arena have one each.

#include <memory>
#include <string>
#include <vector>

#include "content/catalogue/reward_data.h"
#include "content/types/state_type.h"
#include "content/types/vocabulary.h"
#include "engine/core/task.h"
#include "engine/scene/reference.h"

namespace game {

struct BattleTableEntry;

class IPostBattleScreen {
public:
    virtual ~IPostBattleScreen() = default;
    engine::Ref<engine::Object> Root;    // what is seen of it
    bool MBattleResultReceived = false;  // the server has answered, whatever it said

    virtual void Preload() {}
    virtual void Initialise(std::vector<RewardData> levelUpRewards, std::string rewardChest,
                            std::vector<RewardData> commonRewards, bool luckyChestRoll,
                            std::shared_ptr<BattleTableEntry> battleData, BattleTier difficulty) = 0;
    virtual void ShowResults(int medalLevel) = 0;  // 0 to 2
    virtual void ShowSkip(bool show) {}
    // Leaves the battle for another screen.
    virtual engine::Routine BackToState(State::Type state, State::Type majorOverride = {}) = 0;
};

}  // namespace game
