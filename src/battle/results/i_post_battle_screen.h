#pragma once
// The screen with the result of a battle, as the combat system uses it: the system prepares the screen, shows it, and
// waits until the server has replied. In the story the screen only appears after a victory, in the arena also after a
// defeat.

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
    engine::Ref<engine::Object> Root;    // the visible part of the screen
    bool MBattleResultReceived = false;  // the server has replied, even if it refused

    virtual void Preload() {}
    virtual void Initialise(std::vector<RewardData> levelUpRewards, std::string rewardChest,
                            std::vector<RewardData> commonRewards, bool luckyChestRoll,
                            std::shared_ptr<BattleTableEntry> battleData, BattleTier difficulty) = 0;
    virtual void ShowResults(int medalLevel) = 0;  // 0 to 2, for one to three medals; the arena has none, and passes 0
    virtual void ShowSkip(bool show) {}
    // Leaves the battle for another screen.
    virtual engine::Routine BackToState(State::Type state, State::Type majorOverride = {}) = 0;
};

}  // namespace game
