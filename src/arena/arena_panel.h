#pragma once
// The player's league in the arena, with the progress to the next one, and the rewards for today's victories.

#include "core/base/dispatcher.h"
#include "core/base/listeners.h"
#include "data/messages/arena.h"
#include "engine/ui/image.h"
#include "engine/ui/slider.h"
#include "engine/ui/text.h"
#include "online/clock/timer_manager.h"

namespace game {

class ContentLeagueData;

// A small mark in a row, which can be lit.
class ProgressPip : public engine::Component {
public:
    engine::Ref<engine::Object> On;

    DESCRIBE(ProgressPip, base(Component), fields(On))
};

// The mark for a gift of the trophy road in the current league. It fills as the player gets nearer.
class LeagueProgressPip final : public ProgressPip {
public:
    int MinTrophy = 0, MaxTrophy = 0;

    void SetPipe(int minTrophy, int maxTrophy);
    void SetPipeOn(float fillAmount);
    void SetPipeOff();

    DESCRIBE(LeagueProgressPip, base(ProgressPip), fields(OnPipImage))

private:
    engine::Ref<engine::Image> OnPipImage;
};

class ArenaPanel final : public ListenerHandlerComponent<IMessageHandler<MPvPResetRewardTimer, MsgSender::Server>> {
public:
    void SetLeague();
    void SetPips();      // places a mark for each gift of the league, as long as there are marks left
    void RefreshPips();  // fills the marks as far as the player's trophies reach
    void ShowLeagueProgressToolTip() const;

    // ---- Rewards for today's victories ----
    void SetDailyRewardStatus();
    void UpdateRewardTime(bool sendRequest);
    void ShowDailyReward();
    void ShowDailyRewardMaxed(const std::string& timeInString);
    void ClearTimer();
    void Clear() { ClearTimer(); }

    DESCRIBE(ArenaPanel, base(Component),
             fields(LeagueName, Trophies, LeagueTrophies, ArenaBadge, NextLeagueImage, LeagueProgress,
                    LeagueProgressObject, ProgressPips, DailyReward, DailyRewardMaxed, GoldAmount, KeyAmount, Timer),
             method(ShowLeagueProgressToolTip))

private:
    engine::Routine Handle(MPvPResetRewardTimer::SMsg reply) override;

    engine::Ref<engine::Text> LeagueName, Trophies, LeagueTrophies, GoldAmount, KeyAmount, Timer;
    engine::Ref<engine::Image> NextLeagueImage;
    engine::Ref<engine::Slider> LeagueProgress;
    engine::Ref<engine::Object> ArenaBadge, LeagueProgressObject, DailyReward, DailyRewardMaxed;
    std::vector<engine::Ref<LeagueProgressPip>> ProgressPips;

    TimerManager::TimerHandle RewardRefreshTimerHandle;
    const ContentLeagueData* leagueData = nullptr;
    std::string nextLeagueName;
    int trophiesRequiredToNextLeague = 0;
};

}  // namespace game
