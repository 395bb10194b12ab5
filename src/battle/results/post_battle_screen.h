#pragma once
// The screen after a victory in the story: medals, experience and the rewards, then the chests, and back to the map.
// The rewards belong to the player once the server has replied; if it refuses, this screen says so.
//
// post_battle_screen.cpp handles the server's reply, victory_show.cpp shows the result, and victory_film.cpp doubles
// some of the rewards if the player watches an ad.

#include <memory>
#include <string>
#include <vector>

#include "battle/results/fill_bar.h"
#include "battle/results/i_post_battle_screen.h"
#include "core/base/dispatcher.h"
#include "core/base/listeners.h"
#include "data/messages/battles.h"
#include "engine/core/sequence.h"
#include "engine/ui/button.h"
#include "engine/ui/canvas.h"
#include "navigation/state_handlers.h"
#include "shop/ads.h"

namespace game {

class BattleResultPlayerMonsterPanel;
class ChestRewardCard;
class VictoryMedal;

class PostBattleScreen final : public ListenerHandlerComponent<IMessageHandler<MBattleResult, MsgSender::Server>,
                                                               IMessageHandler<MBattleRewardAd, MsgSender::Server>,
                                                               IStateHandler<State::Battle>>,
                               public IPostBattleScreen,
                               public IAdListener,
                               public engine::ITimelineTarget {
public:
    // ---- Called by the combat system ----
    void Preload() override;
    void Initialise(std::vector<RewardData> levelUpRewards, std::string rewardChest,
                    std::vector<RewardData> commonRewards, bool luckyChestRoll,
                    std::shared_ptr<BattleTableEntry> battleData, BattleTier difficulty) override;
    void ShowResults(int medalLevel) override;
    void ShowSkip(bool show) override;
    engine::Routine BackToState(State::Type state, State::Type majorOverride = {}) override;

    // ---- Taps ----
    void Skip();    // the arrival of the title, or the rest of the timeline
    void Finish();  // once the timeline is over: opens the chests, then returns to the map
    void GoOn();    // Skip or Finish, whichever is due
    void ShowAd();
    void OnClickBoostInfoButton();

    // ---- What was won ----
    std::vector<RewardData> ChestRewards, LevelUpRewards, TaskRewards, AdRewards;  // TaskRewards: also in ChestRewards
    std::vector<engine::Ref<ChestRewardCard>> CommonRewardCards;                   // the chest's card comes first
    std::vector<engine::Ref<ChestRewardCard>> ManaStoneRewardCards;
    engine::Ref<ChestRewardCard> MonsterTokenRewardCard;
    std::string RewardChest;  // name of its template; empty: none
    std::shared_ptr<BattleTableEntry> BattleData;
    game::BattleTier DifficultyTier{};
    bool CanGetMonsterTokenFromAd = false, CanDoubleManaStoneFromBooster = false;
    bool HasDoublableRewards = false;  // by watching an ad
    bool LuckyChestRoll = false;
    bool TookKey = false;  // a key was spent on the chest
    bool AdsMessageReturned = false;
    bool Finished = false;  // everything is shown, and the player may leave
    bool IsPostBattleScreen = false;
    AdPlacementID AdPlacementId = AdPlacementID::BattleRewards;

    void OnAdFinished(AdFinishedResult result, const std::string& errorMsg) override;
    void OnEnterState(State::Battle, State::Type previousState) override {}
    void OnExitState(State::Battle, State::Type nextState) override;
    // The cards are dealt when the timeline reaches this object's clip.
    void DuringClip(engine::Director& director, const engine::TimelineClip& clip, float time) override { DealCards(); }
    void OutsideClip(engine::Director& director, const engine::TimelineClip& clip) override;

    DESCRIBE(PostBattleScreen, base(engine::Component),
             fields(SkipButton, SkipButtonText, Director, PlayerFillBar, MaxLevelUpBanner, PlayerXPText, GainedXPText,
                    MaleVictory, FemaleVictory, VictoryPortrait, Medals, Team, RewardsRoot, ChanceRewardsRoot,
                    ChestRoot, WatchAdButton, RewardsDoubledText, NoTokenText, RewardListPanel, CommonRewardsParent,
                    ChanceRewardsParent, ChestRewardsParent, ContinueButton, RewardBoostInfo, InfoButtonTransform,
                    VictoryBannerDefault, VictoryBannerSingleComplete, SingleCompleteText, SingleCompleteMedals, Title,
                    Won, Refused, ChallengeTask, ChallengeMet),
             optional(RootCanvas, KeyCount), method(Skip, Finish, GoOn, ShowAd, OnClickBoostInfoButton))

private:
    void OnListenerDestroy() override;

    // ---- The server's reply ----
    engine::Routine Handle(MBattleResult::SMsg reply) override;
    void ShowBanner();
    void SortRewards(std::vector<RewardData> rewards);

    // ---- The show ----
    void InitialisePlayerXP(const std::vector<RewardData>& rewards);
    void ShowTeam();
    void ShowSpoils(std::vector<RewardData> commonRewards);
    void CompareSpoils(std::vector<RewardData> given);
    void LayOut();
    void ShowChallenge();
    void MakeCards(const std::vector<RewardData>& rewards, bool can_be_doubled);
    bool HasChest() const;
    void MakeChestCard();
    void ShowChallengeReward();
    void SetSkipButtonText();
    engine::Routine Present(int medalLevel);
    engine::Routine Begin();
    void ShowRefusal();
    void ShowBoostStates();
    void DealCards();
    void EndTimeline();
    engine::Routine Leave();

    // ---- More rewards for an ad ----
    engine::Routine Handle(MBattleRewardAd::SMsg reply) override;
    void ShowAdRewards(const std::vector<RewardData>& rewards);
    void TakeAwayToken();
    void AdResultHandled();

    // ---- Set by the template ----
    engine::Ref<engine::Button> SkipButton, WatchAdButton;
    engine::Ref<engine::Text> SkipButtonText, PlayerXPText, GainedXPText, KeyCount, SingleCompleteText, Title;
    engine::Ref<engine::Director> Director;
    engine::Ref<FillBar> PlayerFillBar;
    engine::Ref<engine::Image> VictoryPortrait;
    engine::Sprite MaleVictory, FemaleVictory;
    std::vector<engine::Ref<VictoryMedal>> Medals;                  // the first one is the easiest
    std::vector<engine::Ref<BattleResultPlayerMonsterPanel>> Team;  // below the medals; defeated creatures come last
    engine::Ref<engine::Object> MaxLevelUpBanner, RewardsRoot, ChanceRewardsRoot, ChestRoot, RewardListPanel,
        CommonRewardsParent, ChanceRewardsParent, ChestRewardsParent, ContinueButton, RewardBoostInfo, NoTokenText,
        VictoryBannerDefault, VictoryBannerSingleComplete, SingleCompleteMedals;
    engine::Ref<engine::Component> InfoButtonTransform;
    engine::Ref<engine::Canvas> RootCanvas;
    engine::Ref<engine::Object> Won, Refused;  // only one of them is shown
    engine::Ref<engine::Text> ChallengeTask;
    engine::Ref<engine::Object> ChallengeMet;
    std::string RewardsDoubledText;  // text id

    std::vector<RewardData> promised_;  // the common rewards for which the cards were made
    bool was_refused_ = false, cards_are_dealt_ = false;
    engine::Sequence intro_;
    engine::TaskHandle leaving_;
};

}  // namespace game
