// The season on the arena's screen: the time left, the rewards of each day, and the end of the season. The next day or
// season begins when the server reports it (see PvPArenaSystem). When the clock says that it is due, this screen also
// asks the server for it.

#include "arena/arena_view.h"
#include "arena/battle_vs_screen.h"
#include "arena/leaderboard_view.h"
#include "arena/name_region_menu.h"
#include "arena/own_profile.h"
#include "arena/season_rewards.h"
#include "content/catalogue/arena.h"
#include "content/catalogue/content_layer.h"
#include "content/localisation/localise_count.h"
#include "content/util/time_text.h"
#include "core/optional_parts.h"
#include "data/layer/badges.h"
#include "data/layer/data_layer.h"
#include "data/layer/pvp_battle_data.h"
#include "data/layer/reward_receiver.h"
#include "data/rules/arena_rules.h"
#include "engine/base/text.h"
#include "engine/platform/http.h"
#include "frame/nav_bar_view.h"
#include "online/orvane_accounts.h"
#include "online/server_wait.h"
#include "rewards/chests/chest_system.h"
#include "shop/shop_user_interface.h"
#include "ui/popups/information_pop_up.h"
#include "ui/popups/tool_tip_manager.h"

namespace game {

REGISTER(DailySeasonReward)

namespace {

constexpr float kFirstPause = 1, kLongestPause = 30;  // seconds between two requests for the next day or season

// Returns null if no season has been loaded or if it doesn't exist. The data layer owns the
// season, so callers fetch it anew instead of keeping the pointer.
const GlobalSeasonLeaderboardData* RunningSeason() {
    const auto& season = DataLayer::Instance()->GlobalSeasonLeaderboardData;
    return season && season->IsSeasonExist() ? season.get() : nullptr;
}

// Zero or less means that the time has come.
double SecondsUntil(double time) {
    return time - TimerManager::GetNonCheatTime();
}

// Copies the rank and the season into the request as the data layer has them at this moment.
// SendSeasonDay() and SendSeasonFinish() therefore wait for the new rank before they call this.
template <class M>
typename M::CMsg AboutSeason() {
    typename M::CMsg request{.RankData = DataLayer::Instance()->SeasonLeaderboardRankData,
                             .GlobalSeasonData = DataLayer::Instance()->GlobalSeasonLeaderboardData};
    request.UserID = OrvaneAccounts::UserID();
    return request;
}

}  // namespace

// ---- The chest with the daily rewards ----

void DailySeasonReward::SetChest(bool available) {
    SetShown(ChestGroup, true);
    SetShown(ChestAvailable, available);
    SetShown(ChestUnavailable, !available);
}
void DailySeasonReward::HideAll() {
    SetShown(ChestGroup, false);
}
void DailySeasonReward::ShowToolTip(const std::string& timeText) const {
    ToolTipManager::Instance()->Show(Localise("LOC_ARENA_REWARD_B") + " " + timeText, this, {}, false);
}

void ArenaView::ShowChest() {
    if (!DailySeasonReward) return;
    // The list of pending rewards alone decides, so code that changes it must call ShowChest() or
    // SetSeason() afterwards.
    if (OwnProfile().PendingDailyDaysRewards.empty())
        DailySeasonReward->SetChestUnavailable();
    else
        DailySeasonReward->SetChestAvailable();
}

// ---- The running season ----

void ArenaView::SetSeason() {
    UserPvPData& player = OwnProfile();
    const bool takes_part = player.IsSeasonExist();
    // The signs and both timers are reset first, so that the early returns below leave none of
    // them over from an earlier call.
    for (const auto& sign : {BattleButtonNotification, ArenaDefaultBattleInfo, ArenaBattleButtonInfo})
        SetShown(sign, false);
    if (DailySeasonReward) DailySeasonReward->HideAll();
    SetShown(SeasonLeaderboardButton, takes_part);
    ClearSeasonTimer();
    ClearDailyRewardTimer();
    SetShown(ArenaDefaultBattleInfo, !takes_part);
    if (!takes_part) return;
    const GlobalSeasonLeaderboardData* season = RunningSeason();
    if (!season) return LookForNews();
    // Another index means that the server has begun a new season. The player's old one has to be
    // finished first, and the reply to that calls SetSeason() again.
    if (season->SeasonIndex != player.SeasonIndex()) return FinishSeason();

    // WaitForNews() and FinishSeasonDay() compare with day_, so it must be set before the timers
    // start: their first update may already look for news.
    day_ = season->Day;
    const bool has_fought = player.SeasonData.PlayFightInSeason;
    if (const auto* board = ContentLayer::GetDataObject<ContentSeasonLeaderboardData>(player.SeasonLeaderboardPID()))
        SetWords(SeasonName, Localise("LOC_ARENA_SEASON_NAME", season->SeasonIndex,
                                      Localise("LOC_ARENA_LEAGUE_" +
                                               engine::ToUpper(engine::EnumName(board->SeasonLeaderboardCategory)))));
    // The timer also runs for players who haven't fought in this season, because it has to notice
    // the end. Just its label is hidden for them.
    StartSeasonTimer();
    SetShown(SeasonTimer, has_fought);
    SetShown(NextSeasonStartedText, !has_fought);
    SetDailyRewardTimer();
    if (has_fought) {
        // Replaces the list instead of adding to it, so that repeated calls don't double the
        // rewards.
        player.PendingDailyDaysRewards =
            player.GetMissingDailyRewards(DataLayer::Instance()->SeasonLeaderboardRankData.get(), false, season->Day);
        ShowChest();
    }
    SetShown(ArenaDefaultBattleInfo, has_fought);
    SetShown(BattleButtonNotification, !has_fought);
    SetShown(ArenaBattleButtonInfo, !has_fought);
}

void ArenaView::StartSeasonTimer() {
    // The timer is created before the first update, because that update clears it again if the
    // time is already up. SetDailyRewardTimer() keeps the same order.
    activeSeasonTimerHandle = TimerManager::AddTimer(1, 0, this, &ArenaView::UpdateSeasonTime);
    UpdateSeasonTime();
}

void ArenaView::ClearSeasonTimer() {
    TimerManager::ClearTimer(activeSeasonTimerHandle);
    activeSeasonTimerHandle = {};
    SetShown(SeasonTimer, false);
}

void ArenaView::ClearDailyRewardTimer() {
    TimerManager::ClearTimer(dailyRewardTimerHandler);
    dailyRewardTimerHandler = {};
}

void ArenaView::SetDailyRewardTimer() {
    ClearDailyRewardTimer();
    dailyRewardTimerHandler = TimerManager::AddTimer(1, 0, this, &ArenaView::UpdateDailyRewardTimer);
    UpdateDailyRewardTimer();
}

void ArenaView::UpdateSeasonTime() {
    const GlobalSeasonLeaderboardData* season = RunningSeason();
    // A missing season counts as time that is up, so it also leads to a request.
    const double rest = season ? SecondsUntil(season->SeasonEndTimeUTC) : 0;
    if (rest > 0)
        return SetWords(
            SeasonTimer,
            Localise("LOC_ARENA_TIME_LEFT", UtilityMethods::LocaliseTimeSpanShot(engine::TimeSpan::FromSeconds(rest))));
    // Stops the ticking first. From here on, WaitForNews() does the repeating, with its own
    // pauses.
    ClearSeasonTimer();
    LookForNews();
}

void ArenaView::UpdateDailyRewardTimer() {
    const GlobalSeasonLeaderboardData* season = RunningSeason();
    const double rest = season ? SecondsUntil(season->DailyEndTimeUTC) : 0;
    if (rest > 0) {
        // Kept for the tooltip that OnClickDailyChest() shows when there is nothing to collect.
        day_left_ = UtilityMethods::LocaliseTimeSpanLong(engine::TimeSpan::FromSeconds(rest));
        return;
    }
    ClearDailyRewardTimer();
    LookForNews();
}

void ArenaView::LookForNews() {
    // Allows one wait at a time. The timers of the day and the season can run out together, and
    // the second call then finds waiting_ set. Nothing is asked while a season is being finished
    // or the screen is hidden.
    if (!waiting_ && !finishes_ && IsShown()) waiting_ = Start(WaitForNews());
}

// The player only has to wait for the first reply. If there is nothing new yet, later requests don't block the screen.
engine::Routine ArenaView::WaitForNews() {
    ServerWait::Show();
    // The pause doubles up to the limit: 1, 2, 4, 8, 16, 30 and then 30 seconds again and again.
    for (float pause = kFirstPause;; pause = std::min(pause * 2, kLongestPause)) {
        co_await engine::Until(&engine::NetworkReachable);
        co_await DataLayer::Instance()->RefreshGlobalSeasonLeaderboardData();
        const GlobalSeasonLeaderboardData* season = RunningSeason();
        // A new season takes precedence over a new day, because its day can differ from day_ as
        // well.
        const bool is_new = season && season->SeasonIndex != OwnProfile().SeasonIndex();
        const bool is_next_day = season && !is_new && season->Day != day_;
        // The pause has this value in the first pass only, so the one Show() above gets one
        // Hide().
        if (pause == kFirstPause) ServerWait::Hide();
        if (is_new || is_next_day) {
            // Must be emptied before the calls below: they stop waiting_, which would still be
            // this very routine.
            waiting_ = {};
            if (is_new)
                FinishSeason();
            else
                FinishSeasonDay();
            co_return;
        }
        co_await engine::RealSeconds(pause);
    }
}

// ---- The next day ----

void ArenaView::FinishSeasonDay() {
    const GlobalSeasonLeaderboardData* season = RunningSeason();
    if (!season || season->Day == day_ || finishes_ || !IsShown()) return;
    // Set before the request goes out, so that another report of the same day ends at the test
    // above and doesn't ask for the reward twice.
    day_ = season->Day;
    waiting_.Stop();
    ServerWait::Show();
    waiting_ = Start(SendSeasonDay());
}

engine::Routine ArenaView::SendSeasonDay() {
    co_await engine::Until(&engine::NetworkReachable);
    co_await DataLayer::Instance()->RefreshUserSeasonLeaderboardRankData();  // now has yesterday's rank
    Dispatcher::Send(AboutSeason<MAddDailySeasonRewardOnEndTime>());
}

engine::Routine ArenaView::Handle(MAddDailySeasonRewardOnEndTime::SMsg reply) {
    ServerWait::Hide();
    ToolTipManager::Instance()->CloseIfShowing();
    OwnProfile().SeasonData.LastDailyReceiveDay = reply.LastDailyReceiveDay;
    if (reply.DailyReward) {
        OwnProfile().PendingDailyDaysRewards.push_back(*reply.DailyReward);
        ShowChest();
    }
    // The reward and the day are stored even if the screen is hidden. The countdown to the next
    // day is started only on a visible screen.
    if (!IsShown()) co_return;
    SetDailyRewardTimer();
    co_return;
}

void ArenaView::OnClickDailyChest() {
    // Without rewards, the tap shows the time left in the day and sends nothing.
    if (OwnProfile().PendingDailyDaysRewards.empty()) {
        if (DailySeasonReward) DailySeasonReward->ShowToolTip(day_left_);
        return;
    }
    ServerWait::Show();
    Dispatcher::Send(AboutSeason<MCollectDailySeasonReward>());
}

engine::Routine ArenaView::Handle(MCollectDailySeasonReward::SMsg reply) {
    ServerWait::Hide();
    OwnProfile().SeasonData.LastDailyReceiveDay = reply.LastDailyReceiveDay;
    OwnProfile().PendingDailyDaysRewards.clear();
    ShowChest();
    // The rewards are paid before the first co_await, so the player has them even if the animation
    // is cut short.
    RewardReceiver::ApplyRewards(reply.collectedRewards);
    SetBadge(IGNType::PendingPvPSeasonRewards, false);
    ShopUserInterface& gains = *ShopUserInterface::Instance();
    gains.ShowRewardPanels(reply.collectedRewards);
    // ShowChest() has just switched to the unavailable chest, so this is the one on the screen
    // while the particles fly.
    if (DailySeasonReward)
        co_await gains.ShowCurrencyParticles(reply.collectedRewards, DailySeasonReward->ChestUnavailable);
}

// ---- The end of the season ----

namespace {

// Players who drop out of the top league also read how many trophies they have left.
std::string HowSeasonEnds() {
    const ContentLeagueData* lower = OwnProfile().LeagueAfterSeason();
    return lower ? Localise("LOC_ARENA_SEASON_OVER_FALLEN", WriteCount(lower->MinTrophies))
                 : Localise("LOC_ARENA_SEASON_OVER");
}

}  // namespace

// Begins the end of the player's season. finishes_ holds back further calls, the search for news
// and the next day until the reply arrives. SendSeasonFinish() sends the request, and the handler
// of its reply pays the rewards and clears finishes_.
void ArenaView::FinishSeason() {
    // A player who is just entering a battle, or leaving the arena, sees the end of the season after returning.
    if (finishes_ || BattleVsScreen->IsBattleButtonPressed || !IsShown()) return;
    const GlobalSeasonLeaderboardData* next = RunningSeason();
    // Stops only if the player's own season is still the running one. A missing season goes ahead
    // just like one with another index.
    if (next && next->SeasonIndex == OwnProfile().SeasonIndex()) return;
    // A battle that hasn't been started is dropped together with its data, and the pop-up tells
    // the player why its screen closes.
    if (BattleVsScreen->IsActive()) {
        PvPBattleData::Instance()->ClearBattleData();
        BattleVsScreen->Show(false);
        InformationPopUp::ShowInfoPopUp(HowSeasonEnds(), "", InformationType::Neutral, false);
    }
    finishes_ = true;
    if (searches_) OnCancelSearch();  // an opponent found now would cover the end of the season
    waiting_.Stop();
    ServerWait::Show();
    waiting_ = Start(SendSeasonFinish());
}

engine::Routine ArenaView::SendSeasonFinish() {
    co_await engine::Until(&engine::NetworkReachable);
    co_await DataLayer::Instance()->RefreshUserSeasonLeaderboardRankData();  // now has the last day's rank
    Dispatcher::Send(AboutSeason<MPvPSeasonFinish>());
}

engine::Routine ArenaView::Handle(MPvPSeasonFinish::SMsg reply) {
    // Cleared even if the screen is hidden, or later seasons could never be finished.
    finishes_ = false;
    ServerWait::Hide();
    UserPvPData& player = OwnProfile();
    player.SeasonData = reply.NewSeasonData;
    player.LastSeasonLeaderoboardPID = reply.LastSeasonLeaderboardPID;
    const unsigned league = player.CurrentLeaugePID;
    // Has to be written before ResetChampionLeague(), which can change the league that this text
    // depends on. The old league is kept for the same reason: the opponents are forgotten only if
    // it changes.
    season_end_ = HowSeasonEnds();
    player.ResetChampionLeague();
    if (league != player.CurrentLeaugePID) ForgetOpponents();
    ToolTipManager::Instance()->CloseIfShowing();
    // Daily rewards that weren't collected come with the reply and are paid below, so the chest
    // must not offer them again.
    player.PendingDailyDaysRewards.clear();
    Leaderboard->Hide();
    // Kept until the player claims it, so that the page can still be shown later if the screen is
    // hidden now. A reply without season rewards brings up no page of its own.
    if (!reply.SeasonRewards.empty()) SeasonFinishedReward = reply;
    if (IsShown()) ShowPendingSeasonReward();
    RewardReceiver::ApplyRewards(reply.PendingDailyRewards);
    RewardReceiver::ApplyRewards(reply.SeasonRewards);
    if (!IsShown()) co_return;
    // Relies on the new SeasonData stored above. With the old index, SetSeason() would finish the
    // season once more.
    SetSeason();
    UpdateLeague();
    co_return;
}

void ArenaView::ShowPendingSeasonReward() {
    if (!SeasonFinishedReward) return;
    const int rank = SeasonFinishedReward->Rank;
    // Rank 0 means that the player has no place.
    SetWords(SeasonRank, rank != 0 ? Localise("LOC_ARENA_PLACE", rank) : Localise("LOC_ARENA_SEASON_NO_RANK"));
    ShowSeasonEndClaimSection();
}

// SeasonFinishedReward must be set, as ShowPendingSeasonReward() makes sure before it calls this.
void ArenaView::ShowSeasonEndClaimSection() {
    SetShown(SeasonEndContent, true);
    if (SeasonEndContent)
        SeasonEndContent->Get<SeasonEndPage>()->ShowSeason(SeasonFinishedReward->Rank,
                                                           SeasonFinishedReward->SeasonRewards, season_end_);
    SetShown(BattleContent, false);
    CloseHelp();
    NameRegionMenu->Close();
    NameRegionMenu->GetObject()->SetActive(false);  // Close() doesn't do that while the avatars are open
    NavBarView::Instance()->ShowNavBar(false);
}

void ArenaView::OnClickClaimButton() {
    Start(OpenChest());
}

// The rewards were paid when the server's reply arrived. This only shows them.
engine::Routine ArenaView::OpenChest() {
    // Takes the rewards out before the first co_await. A second tap while the chest is open finds
    // none and goes straight to the battle section, so the same rewards aren't shown twice.
    if (const auto shown = std::exchange(SeasonFinishedReward, std::nullopt)) {
        co_await ChestSystem::Instance()->ShowRewards(shown->ChestName, shown->SeasonRewards);
        if (!shown->PendingDailyRewards.empty())
            co_await ChestSystem::Instance()->ShowRewards("ChestBaseRare", shown->PendingDailyRewards);
    }
    ShowBattleSection();
}

}  // namespace game
