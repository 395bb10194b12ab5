#pragma once
// What comes after a victory. The battle fills it, shows it, and waits until the server has answered.

#include <memory>
#include <string>
#include <vector>

#include "core/base/dispatcher.h"
#include "core/base/listeners.h"
#include "core/state/states.h"
#include "data/messages/battles.h"
#include "engine/scene/reference.h"
#include "engine/ui/text.h"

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

// That of the story.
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
