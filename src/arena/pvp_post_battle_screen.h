#pragma once
// The results of a battle in the arena: trophies, coins and keys, and the progress to the next league. From here, the
// player returns to the arena. After a promotion, the new league is shown first.

#include "battle/results/i_post_battle_screen.h"
#include "core/base/dispatcher.h"
#include "core/base/listeners.h"
#include "data/messages/arena.h"
#include "engine/anim/animator.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "rewards/hud/presents.h"

namespace game {

// One kind of reward: coins or keys. Both have a daily limit.
class ArenaBattleReward final : public engine::Component {
public:
    void ShowReward(int amount);
    void OnClickReward() const;

    DESCRIBE(ArenaBattleReward, base(Component),
             fields(RewardAmount, RewardName, RewardMaxed, RewardEffects, NameKey, ToolTipKey), method(OnClickReward))

private:
    engine::Ref<engine::Text> RewardAmount, RewardName;
    engine::Ref<engine::Object> RewardMaxed, RewardEffects;
    std::string NameKey, ToolTipKey;
};

class LeagueUpgradeScreen final : public engine::Component {
public:
    void Show(unsigned oldLeaguePID, unsigned newLeaguePID);  // both leagues must exist
    void SetActive(bool active) { GetObject()->SetActive(active); }
    void OnClickTabButton();  // returns to the arena

    DESCRIBE(LeagueUpgradeScreen, base(Component),
             fields(OldArenaBadgeTransform, NewArenaBadgeTransform, LeagueTitle, GoldBefore, GoldNow,
                    DailyGoldArenaReward, Rounds, Road, RoadGifts),
             method(OnClickTabButton))

private:
    engine::Ref<engine::Object> OldArenaBadgeTransform, NewArenaBadgeTransform;
    engine::Ref<engine::Text> LeagueTitle, GoldBefore, GoldNow, DailyGoldArenaReward;
    engine::Ref<engine::Object> Rounds;  // shown if battles have more rounds now
    engine::Ref<engine::Object> Road;    // shown if the trophy road has a gift where the new league begins
    engine::Ref<Presents> RoadGifts;
};

class PvPPostBattleScreen final : public ListenerHandlerComponent<IMessageHandler<MPvPBattleResult, MsgSender::Server>>,
                                  public IPostBattleScreen {
public:
    // ---- Called by the battle ----
    void Initialise(std::vector<RewardData>, std::string, std::vector<RewardData>, bool,
                    std::shared_ptr<BattleTableEntry>, BattleTier) override {}
    void ShowResults(int) override;
    engine::Routine BackToState(State::Type state, State::Type majorOverride = {}) override;

    // ---- Buttons ----
    void OnClickContinueButton();
    void Leave();  // returns to the arena

    DESCRIBE(PvPPostBattleScreen, base(Component),
             fields(Animator, PlayerImage, OpponentImage, PlayerName, OpponentName, Score, VictoryBannerObj,
                    DefeatBannerObj, Trophies, CurrencyReward, KeysReward, RewardsObject, LeagueTitle, LeagueIcon,
                    NextLeagueIcon, ProgressBefore, ProgressNow, ProgressText, LeagueUpgradeScreen, Choices),
             method(OnClickContinueButton))

private:
    engine::Routine Handle(MPvPBattleResult::SMsg reply) override;
    void SendAnalytics() const;
    engine::Routine ShowResultsInternal();
    void ShowWay() const;
    bool CheckIfLeagueUpgrade() const;

    engine::Ref<engine::Animator> Animator;
    engine::Ref<engine::Image> PlayerImage, OpponentImage, LeagueIcon, NextLeagueIcon, ProgressBefore, ProgressNow;
    engine::Ref<engine::Text> PlayerName, OpponentName, Score, Trophies, LeagueTitle, ProgressText;
    engine::Ref<engine::Object> VictoryBannerObj, DefeatBannerObj, RewardsObject;
    engine::Ref<ArenaBattleReward> CurrencyReward, KeysReward;
    engine::Ref<game::LeagueUpgradeScreen> LeagueUpgradeScreen;
    std::vector<engine::Ref<engine::Object>> Choices;  // the buttons for leaving

    unsigned currentLeaugePID = 0;  // before this battle
    int earnedTrophies = 0, currencyEarned = 0, keysEarned = 0;
};

}  // namespace game
