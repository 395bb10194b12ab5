#pragma once
// The rewards of a season of the arena: the icon of the player's leaderboard, the rewards of all ranks, the time left,
// and the page at the end of the season.

#include "content/catalogue/arena.h"
#include "engine/ui/image.h"
#include "engine/ui/popup.h"
#include "engine/ui/scroll_view.h"
#include "engine/ui/text.h"
#include "online/clock/timer_manager.h"
#include "rewards/hud/presents.h"

namespace game {

// The icon of a season's leaderboard. It is copied to where it is shown.
class SeasonLeaderboardIcon final : public engine::Component {
public:
    SeasonLeaderboardCategory Category{};
    DESCRIBE(SeasonLeaderboardIcon, base(Component), fields(Category))
};

// The icon and the name of a season's leaderboard.
class SeasonalRewardInfo final : public engine::Component {
public:
    void SetSeasonLeaderboardIcon(unsigned seasonLeaderboardPID);

    DESCRIBE(SeasonalRewardInfo, base(Component), fields(SeasonLeaderboardName, LeagueContainer))

private:
    engine::Ref<engine::Text> SeasonLeaderboardName;
    engine::Ref<engine::Object> LeagueContainer;  // parent of the icon
};

// The row for some ranks that get the same rewards.
class LeaderboardPopUpReward final : public engine::Component {
public:
    int minRank = 0, maxRank = 0;

    void SetReward(const RankReward& rankReward);
    void HighLightReward(bool enable);

    DESCRIBE(LeaderboardPopUpReward, base(Component),
             fields(Rank, RewardsTransform, RewardTemplate, CurrentRankingHightlight), optional(DailyTransform))

private:
    void AddReward(engine::Object* to, const engine::Sprite& icon, int quantity);

    engine::Ref<engine::Text> Rank;
    engine::Ref<engine::Object> DailyTransform, RewardsTransform, RewardTemplate, CurrentRankingHightlight;
};

// The rewards for all ranks of a leaderboard. The rows are only created again for another leaderboard or season.
class RankList final : public engine::Component {
public:
    void Show(unsigned seasonLeaderboardPID, int season);
    LeaderboardPopUpReward* Highlight(int rank);  // the row of this rank, or else the last one; below 0: none

    DESCRIBE(RankList, base(Component), fields(LeaderboardRewardPrefab, Rows))

private:
    engine::Ref<LeaderboardPopUpReward> LeaderboardRewardPrefab;
    engine::Ref<engine::Object> Rows;
    std::vector<engine::Ref<LeaderboardPopUpReward>> RewardsList;
    int lastSeasonIndex = -1;
    unsigned board_ = 0;
};

class SeasonRewardPopUp final : public engine::Component {
public:
    void Show();
    void Hide();
    void OnClickBackButton() { Hide(); }

    void OnDisable() override;

    DESCRIBE(SeasonRewardPopUp, base(Component), fields(RankText, DailyRewardTimerText, SeasonReward, Ranks),
             method(Show, OnClickBackButton))

private:
    void UpdateTime();

    engine::Ref<engine::Text> RankText, DailyRewardTimerText;
    engine::Ref<SeasonalRewardInfo> SeasonReward;
    engine::Ref<RankList> Ranks;
    TimerManager::TimerHandle dailyRewardTimerHandler;
};

class SeasonLeaderboardTimer final : public engine::Component {
public:
    void SetTimer();
    void ShowTimer(bool show);
    void ClearTimer();

    void OnDisable() override { ClearTimer(); }

    DESCRIBE(SeasonLeaderboardTimer, base(Component), fields(SeasonTimer, TimerObject, NextSeasonStartedText))

private:
    void UpdateTime();

    engine::Ref<engine::Text> SeasonTimer;
    engine::Ref<engine::Object> TimerObject, NextSeasonStartedText;
    TimerManager::TimerHandle activeSeasonTimerHandle;
};

// Tells the player that they are on another leaderboard than last time.
class SeasonLeaderboardUpgradeScreen final : public engine::Component {
public:
    void Show(unsigned oldSeasonLeaderboardPID, unsigned newSeasonLeaderboardPID);
    void OnClickBackButton();

    DESCRIBE(SeasonLeaderboardUpgradeScreen, base(Component), fields(Old, New), method(OnClickBackButton))

private:
    engine::Ref<SeasonalRewardInfo> Old, New;
};

class SeasonEndPage final : public engine::Component {
public:
    void ShowSeason(int rank, std::vector<RewardData> rewards, const std::string& words);

    DESCRIBE(SeasonEndPage, base(Component), fields(SeasonReward, Won, Ranks, Words))

private:
    engine::Ref<engine::Text> Words;
    engine::Ref<Presents> Won;
    engine::Ref<SeasonalRewardInfo> SeasonReward;
    engine::Ref<RankList> Ranks;
};

}  // namespace game
