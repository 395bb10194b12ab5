#pragma once
// A battle of the story. This class sets it up, rolls its rewards, and reports the result to the server. The turns and
// rounds are handled by TagTeamCombatFlow.

#include "combat/system/combat_system_base.h"
#include "combat/system/i_battle_cheats.h"
#include "combat/system/tag_team_combat_flow.h"
#include "content/catalogue/reward_data.h"
#include "core/base/dispatcher.h"
#include "data/messages/battles.h"
#include "navigation/state_handlers.h"

namespace game {

enum class MedalQuality;
struct RollArguments;

class TagTeamCombatSystem final : public CombatSystemBase,
                                  public IBattleCheats,
                                  public IMessageHandler<MBattleRewardSeed, MsgSender::Server>,
                                  public IStateHandler<State::Battle> {
public:
    // Null in the arena, and outside of battles.
    static TagTeamCombatSystem* TypedInstance() {
        return IsNull() ? nullptr : dynamic_cast<TagTeamCombatSystem*>(Instance());
    }

    std::shared_ptr<BattleTableEntry> BattleData;
    std::vector<unsigned> OpponentMonsterPIDs;  // of all rounds so far
    void NoteOpponents();                       // adds the enemies of the current round
    int RevivesUsed = 0;

    // ---- Set-up and rounds: tag_team_combat_system.cpp ----
    int TutorialBattleIds = 5;  // the option buttons are hidden until the player has won this battle

    using CombatSystemBase::Initialise;
    engine::Routine Initialise(std::shared_ptr<BattleTableEntry> battleEntry,
                               std::optional<FriendlingOptionData> friendlingOption) override;
    void CacheBattleAndRoundData(std::shared_ptr<BattleTableEntry> battleEntry) override;
    int RoundCount() const override;
    engine::Routine PlayRoundBanner() override;
    bool CanPause() const override;
    bool IsLoaded() const override;
    void BeginCombatSequence(IGameController* sender) override {}
    void HandleCollectionReward(const RewardData& rewardData) override {}
    engine::Routine UnloadBoard() override;
    void OnExitState(State::Battle, State::Type nextState) override;

    // ---- Victory, defeat and rewards: battle_results.cpp ----
    std::vector<RewardData> BattleRewards, LevelUpRewards, CommonRewards;  // BattleRewards are in the chest
    std::string CommonRewardTableName;
    std::string RewardChest;  // empty: none
    bool LuckyChestRoll = false;
    bool BattleRewardSeedReceived = false;
    engine::Routine Handle(MBattleRewardSeed::SMsg reply) override;
    void SendBattleResults() override;
    void SetupPostBattleScreen() override;
    void ShowVictoryScreen() override;
    void ShowDefeatScreen() override;
    int EasierNode() const override;
    void HideDefeatScreen() override;

    void LoseExitCurrentNode();  // back to the same battle

    DESCRIBE(TagTeamCombatSystem, base(CombatSystemBase), method(LoseExitCurrentNode))

protected:
    void OnAwake() override;
    void OnSingletonDestroy() override;

private:
    bool FindBackground();
    void TakeChallenges();

    bool WasWonBefore(BattleTier tier) const;
    void RollChest(const RollArguments& how);
    void LimitMonsterTokens();
    MedalQuality Medal() const;
};

}  // namespace game
