#pragma once
// Where the player stands in the arena's house: his league and the way to the next one, and what today's victories have
// paid.

#include "core/base/dispatcher.h"
#include "core/base/listeners.h"
#include "data/messages/arena.h"
#include "engine/ui/image.h"
#include "engine/ui/slider.h"
#include "engine/ui/text.h"
#include "online/clock/timer_manager.h"

namespace game {

class ContentLeagueData;

// One of several small signs in a row. What is reached is lit.
class ProgressPip : public engine::Component {
public:
    engine::Ref<engine::Object> On;

    DESCRIBE(ProgressPip, base(Component), fields(On))
};

// A gift of the trophy road on the way through the league: it fills as the player comes nearer.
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
    void SetPips();      // one for each gift of the league
    void RefreshPips();  // lit as far as the player has come
    void ShowLeagueProgressToolTip() const;

    // ---- What today still pays ----
    void SetDailyRewardStatus();
    void UpdateRewardTime(bool sendRequest);
    void ShowDailyReward();
    void ShowDailyRewardMaxed(const std::string& timeInString);
    void ClearTimer();
    void Clear() { ClearTimer(); }

    DESCRIBE(ArenaPanel, base(Component),
             fields(LeagueName, Trophies, LeagueTrophies, ArenaBadge, NextLeagueImage, LeagueProgress,
                    LeagueProgressObject, ProgressPips, DailyReward, DailyRewardMaxed, GoldAmount, KeyAmount, Timer,
                    PaidWins, PaidWords),
             method(ShowLeagueProgressToolTip))

private:
    engine::Routine Handle(MPvPResetRewardTimer::SMsg reply) override;

    engine::Ref<engine::Text> LeagueName, Trophies, LeagueTrophies, GoldAmount, KeyAmount, Timer, PaidWords;
    engine::Ref<engine::Image> NextLeagueImage;
    engine::Ref<engine::Slider> LeagueProgress;
    engine::Ref<engine::Object> ArenaBadge, LeagueProgressObject, DailyReward, DailyRewardMaxed;
    engine::Ref<engine::Object> PaidWins;  // a sign for each victory that is paid today
    std::vector<engine::Ref<LeagueProgressPip>> ProgressPips;

    TimerManager::TimerHandle RewardRefreshTimerHandle;
    const ContentLeagueData* leagueData = nullptr;
    std::string nextLeagueName;
    int trophiesRequiredToNextLeague = 0;
};

}  // namespace game
