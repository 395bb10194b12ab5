#pragma once
// The main screen of the arena: the player's profile, league and teams, the season, and the search for an opponent. The
// season is in arena_season.cpp, everything else in arena_view.cpp.

#include "arena/arena_team_monster.h"
#include "core/base/dispatcher.h"
#include "data/messages/arena.h"
#include "engine/ui/button.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "navigation/state_components.h"
#include "online/clock/timer_manager.h"

namespace game {

class ArenaPanel;
class BattleVsScreen;
class LeaderboardView;
class NameRegionMenu;
class UserPvPData;
enum class SoundEvent;
enum class TutorialCompletionType;

class ArenaInfoPopUp final : public engine::Component {
public:
    void Show();
    void Hide() { GetObject()->SetActive(false); }
    DESCRIBE(ArenaInfoPopUp, base(Component), method(Show, Hide))
};

// The chest with the rewards for the player's ranks on the past days of the season.
class DailySeasonReward final : public engine::Component {
public:
    engine::Ref<engine::Object> ChestGroup, ChestUnavailable, ChestAvailable;

    void SetChestAvailable() { SetChest(true); }
    void SetChestUnavailable() { SetChest(false); }
    void HideAll();
    void ShowToolTip(const std::string& timeText) const;

    DESCRIBE(DailySeasonReward, base(Component), fields(ChestGroup, ChestUnavailable, ChestAvailable))

private:
    void SetChest(bool available);
};

class ArenaView final
    : public StateContentComponent<
          IMessageHandler<MPvPPlayerRequest, MsgSender::Server>,
          IMessageHandler<MPVPGetTutorialPlayerRequest, MsgSender::Server>,
          IMessageHandler<MDoReroll, MsgSender::Server>, IMessageHandler<MPvPBattleEnter, MsgSender::Server>,
          IMessageHandler<MPvPResetLeague, MsgSender::Server>, IMessageHandler<MPvPSeasonFinish, MsgSender::Server>,
          IMessageHandler<MAddDailySeasonRewardOnEndTime, MsgSender::Server>,
          IMessageHandler<MCollectDailySeasonReward, MsgSender::Server>, IDataObserver<UserPvPData>> {
public:
    void EnterState();
    void ExitState();
    void Clear();  // stops all timers

    // ---- Contents of the screen ----
    void Initialize();
    void UpdateProfile();
    void UpdateTeamRating();
    void UpdateLeague();
    void CheckClaimStatus();
    void ShowBattleSection();
    void OnEnterBattleVsScreen() { ShowScreen(false); }
    void OnLeaveBattleVsScreen();

    // ---- The search for an opponent ----
    // Returns false if a team is incomplete, and opens the screen where the player can complete it.
    static bool CanFight();
    void OnClickFindPlayerButton();
    void ResetPlayerRequest() { cancelledFindOpponent = foundOpponent = false; }
    void ShowWaitScreen();
    void OnCancelSearch();
    void ResetLeague();

    // ---- The season ----
    void SetSeason();
    void FinishSeason();
    void FinishSeasonDay();
    void OnClickDailyChest();
    void ShowSeasonEndClaimSection();
    void ShowPendingSeasonReward();
    void OnClickClaimButton();

    // ---- Other buttons ----
    void OnClickSettingButton();
    void OnClickPanelButton();
    void OnClickLeaderBoardButton();
    void OnClickEditTeamButton();
    void ShowTeamRatingToolTip() const;

    engine::Ref<game::BattleVsScreen> BattleVsScreen;
    engine::Ref<game::NameRegionMenu> NameRegionMenu;
    engine::Ref<LeaderboardView> Leaderboard;
    std::optional<MPvPSeasonFinish::SMsg> SeasonFinishedReward;  // last season's rewards, until the player opens them

    void HandlePropertyChange(const PropertyChangedEventArgs<UserPvPData>& e) override;

    DESCRIBE(ArenaView, base(Component), base(StateCameras),
             fields(Name, RegionIcon, AvatarIcon, TeamRating, TeamRatingWord, TeamRatingObject, TeamIncompleteText,
                    TeamIncompleteObject, TeamTabs, TeamTitle, TeamMembers, ClaimRewardNotification, CurrentLeauge,
                    SeasonLeaderboardButton, SeasonName, SeasonTimer, NextSeasonStartedText, SeasonRank, BattleVsScreen,
                    NameRegionMenu, Leaderboard, DailySeasonReward, BattleContent, SeasonEndContent, ArenaHelpPopUp,
                    WayDown, WayDownQuestion, ArenaDefaultBattleInfo, ArenaBattleButtonInfo, BattleButtonNotification,
                    ArenaScreen),
             method(OnClickFindPlayerButton, ResetLeague, OnClickDailyChest, ShowPendingSeasonReward,
                    OnClickClaimButton, OnClickSettingButton, OnClickPanelButton, OnClickLeaderBoardButton,
                    OnClickEditTeamButton, ShowTeamRatingToolTip))

private:
    void Answer(SoundEvent sound, TutorialCompletionType tapped) const;
    bool IsShown() const;  // also false while the player is leaving
    void ShowScreen(bool shown);
    void CloseHelp();
    void ShowTeam();
    void ShowOpponent(const PlayerRequestResponse& opponent);
    void ShowNextOpponent();
    static void ForgetOpponents();

    engine::Routine Handle(MPvPPlayerRequest::SMsg reply) override;
    engine::Routine Handle(MPVPGetTutorialPlayerRequest::SMsg reply) override;
    engine::Routine Handle(MDoReroll::SMsg reply) override;
    engine::Routine Handle(MPvPBattleEnter::SMsg reply) override;
    engine::Routine Handle(MPvPResetLeague::SMsg reply) override;

    // ---- The season ----
    void StartSeasonTimer();
    void ClearSeasonTimer();
    void ClearDailyRewardTimer();
    void SetDailyRewardTimer();
    void UpdateSeasonTime();
    void UpdateDailyRewardTimer();
    void LookForNews();
    engine::Routine WaitForNews();
    engine::Routine SendSeasonFinish();
    engine::Routine SendSeasonDay();
    void ShowChest();
    engine::Routine OpenChest();
    engine::Routine Handle(MPvPSeasonFinish::SMsg reply) override;
    engine::Routine Handle(MAddDailySeasonRewardOnEndTime::SMsg reply) override;
    engine::Routine Handle(MCollectDailySeasonReward::SMsg reply) override;

    engine::Ref<engine::Text> Name, TeamTitle, TeamRating, TeamRatingWord, TeamIncompleteText, SeasonName, SeasonTimer,
        SeasonRank;
    engine::Ref<engine::Image> RegionIcon, AvatarIcon;
    engine::Ref<engine::Object> TeamRatingObject, TeamIncompleteObject, TeamTabs, ClaimRewardNotification,
        SeasonLeaderboardButton, NextSeasonStartedText, BattleContent, SeasonEndContent, ArenaDefaultBattleInfo,
        ArenaBattleButtonInfo, BattleButtonNotification, ArenaScreen, WayDown, WayDownQuestion;
    std::vector<engine::Ref<ArenaTeamMonster>> TeamMembers;  // of the team whose tab is selected
    engine::Ref<ArenaPanel> CurrentLeauge;
    engine::Ref<game::DailySeasonReward> DailySeasonReward;
    engine::Ref<ArenaInfoPopUp> ArenaHelpPopUp;

    bool cancelledFindOpponent = false, foundOpponent = false;
    bool searches_ = false;  // the screen waits for an opponent
    TimerManager::TimerHandle activeSeasonTimerHandle, dailyRewardTimerHandler;
    std::string day_left_;        // time until the season's next day, as text
    int day_ = 0;                 // the day of the season that is shown
    bool finishes_ = false;       // the request that ends the season is pending
    std::string season_end_;      // how the last season has ended for the player, as text
    engine::TaskHandle waiting_;  // waits for the next day or season, then requests the rewards
};

}  // namespace game
