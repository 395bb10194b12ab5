#pragma once
// What comes after a victory in the story: what was won, and the way back to the map.

#include <memory>
#include <string>
#include <vector>

#include "battle/results/i_post_battle_screen.h"
#include "core/base/dispatcher.h"
#include "core/base/listeners.h"
#include "data/messages/battles.h"
#include "engine/ui/text.h"

namespace game {

class PostBattleScreen final : public ListenerHandlerComponent<IMessageHandler<MBattleResult, MsgSender::Server>>,
                               public IPostBattleScreen {
public:
    engine::Ref<engine::Text> Rewards;                   // a line for each
    engine::Ref<engine::Object> Medal1, Medal2, Medal3;  // from the lowest on
    engine::Ref<engine::Object> ContinueButton;          // once the rewards are the player's
    std::vector<RewardData> ChestRewards, LevelUpRewards;
    bool CanGetMonsterTokenFromAd = false, CanDoubleManaStoneFromBooster = false;

    void Initialise(std::vector<RewardData> levelUpRewards, std::string rewardChest,
                    std::vector<RewardData> commonRewards, bool luckyChestRoll,
                    std::shared_ptr<BattleTableEntry> battleData, BattleTier difficulty) override;
    void ShowResults(int medalLevel) override;
    engine::Routine BackToState(State::Type state, State::Type majorOverride = {}) override;
    void Finish();  // back to the map

    DESCRIBE(PostBattleScreen, base(Component), fields(Rewards, Medal1, Medal2, Medal3, ContinueButton), method(Finish))

private:
    engine::Routine Handle(MBattleResult::SMsg reply) override;
    void SortRewards(std::vector<RewardData> rewards);
    void ApplyProgress(const MBattleResult::SMsg& reply) const;
    static void ApplyQuests(const std::string& quests);

    std::shared_ptr<BattleTableEntry> battle_;
    BattleTier tier_{};
};

}  // namespace game
