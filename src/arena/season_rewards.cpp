/*
 * Shows the rewards, ranks and remaining time of an arena season. The pop-up and the end page both
 * hand a leaderboard to RankList, which builds a row for each range of ranks, and then ask it to
 * highlight the player's row; the rows must exist before that. The pop-up and the separate season
 * timer each hold a timer handle, which they clear before starting again and when they are
 * disabled. Most data comes from the player's own profile and from the content tables, where an
 * unknown leaderboard gives null.
 */
#include "arena/season_rewards.h"

#include <algorithm>

#include "arena/arena_view.h"
#include "arena/leaderboard_view.h"
#include "arena/own_profile.h"
#include "arena/pvp_arena_system.h"
#include "content/catalogue/content_layer.h"
#include "content/catalogue/currency_icon_table.h"
#include "content/localisation/localise.h"
#include "content/util/time_text.h"
#include "core/optional_parts.h"
#include "data/layer/data_layer.h"
#include "data/records/season_data.h"
#include "engine/base/text.h"
#include "engine/scene/template.h"
#include "ui/zx_audio_manager.h"

namespace game {

REGISTER(SeasonLeaderboardIcon)
REGISTER(SeasonalRewardInfo)
REGISTER(LeaderboardPopUpReward)
REGISTER(RankList)
REGISTER(SeasonRewardPopUp)
REGISTER(SeasonLeaderboardTimer)
REGISTER(SeasonLeaderboardUpgradeScreen)
REGISTER(SeasonEndPage)

namespace {

constexpr int kLastListed = 100;  // all further ranks are shown as "100+"

const ContentSeasonLeaderboardData* Board(unsigned pid) {
    return ContentLayer::GetDataObject<ContentSeasonLeaderboardData>(pid);
}

// Returns the time left until `end`, or empty if it has passed.
std::optional<engine::TimeSpan> LeftUntil(double GlobalSeasonLeaderboardData::* end) {
    // The member pointer `end` selects which end time is read, so the daily and the season
    // countdown share this code. If no season is loaded, the rest is 0 and the result is empty, as
    // for an end that has passed.
    const auto& season = DataLayer::Instance()->GlobalSeasonLeaderboardData;
    const double rest = season ? season.get()->*end - TimerManager::GetNonCheatTime() : 0;
    if (rest <= 0) return std::nullopt;
    return engine::TimeSpan::FromSeconds(rest);
}

}  // namespace

// ---- The leaderboard ----

void SeasonalRewardInfo::SetSeasonLeaderboardIcon(unsigned seasonLeaderboardPID) {
    const ContentSeasonLeaderboardData* board = Board(seasonLeaderboardPID);
    HangBadge(LeagueContainer,
              board ? PvPArenaSystem::Instance()->ArenaView->Leaderboard->GetSeasonLeaderboardCategoryPrefab(
                          board->SeasonLeaderboardCategory)
                    : nullptr);
    // For an unknown leaderboard, the badge was given null above, and the name keeps its former
    // text.
    if (!board) return;
    // The text key is built from the enum's name in capitals, so a category named Gold would need
    // LOC_ARENA_LEAGUE_GOLD. Renaming a category therefore also changes its key.
    SetWords(SeasonLeaderboardName,
             Localise("LOC_ARENA_LEAGUE_" + engine::ToUpper(engine::EnumName(board->SeasonLeaderboardCategory))));
}

// ---- The rewards of the ranks ----

void LeaderboardPopUpReward::SetReward(const RankReward& rankReward) {
    minRank = rankReward.MinRank;
    maxRank = rankReward.MaxRank;
    // Ranks 1 to 1 give "1", 4 to 10 give "4-10", and 101 to 500 give "100+". Only the lower end
    // is compared with the limit, so 100 to 200 is still written as "100-200".
    SetWords(Rank, minRank > kLastListed ? engine::ToText(kLastListed) + "+"
                   : minRank == maxRank  ? engine::ToText(minRank)
                                         : engine::ToText(minRank) + "-" + engine::ToText(maxRank));
    const auto icon_of = [](int type, unsigned pid) {
        return CurrencyIconTable::Instance()->GetCurrencyIcon(type, 1, pid);
    };
    // This part is optional, so a row without it leaves out the daily reward.
    if (DailyTransform) {
        DailyTransform->DestroyChildren();
        AddReward(DailyTransform.Get(), icon_of(rankReward.DailyReward, 0), rankReward.DailyRewardAmount);
    }
    // Clears what an earlier call added, as AddReward only appends.
    RewardsTransform->DestroyChildren();
    for (const RewardData& reward : rankReward.SeasonReward.GetRewards(RewardSourceType::SeasonalLeaderboard))
        AddReward(RewardsTransform.Get(), icon_of(reward.RewardType, reward.ObjectId), reward.Quantity);
    // A new row starts without the highlight; RankList::Highlight turns it on later for one row.
    HighLightReward(false);
}

void LeaderboardPopUpReward::AddReward(engine::Object* to, const engine::Sprite& icon, int quantity) {
    engine::Object* made = engine::Copy(RewardTemplate, to);
    made->Part<engine::Image>("Sign").SetSprite(icon);
    made->Part<engine::Text>("Count").SetContent(UtilityMethods::LocaliseNumberSeperators(quantity));
}

void LeaderboardPopUpReward::HighLightReward(bool enable) {
    SetShown(CurrentRankingHightlight, enable);
}

void RankList::Show(unsigned seasonLeaderboardPID, int season) {
    // Showing the same leaderboard and season again keeps the rows. The season starts at -1, so
    // the first call with a season from 0 up gets past this test.
    if (lastSeasonIndex == season && board_ == seasonLeaderboardPID) return;
    lastSeasonIndex = season;
    board_ = seasonLeaderboardPID;
    Rows->DestroyChildren();
    // These references point to the rows destroyed above, so both must be emptied together.
    RewardsList.clear();
    const ContentSeasonLeaderboardData* board = Board(seasonLeaderboardPID);
    if (!board) return;
    for (const RankReward& reward : board->RankRewards) {
        RewardsList.emplace_back(engine::Copy(LeaderboardRewardPrefab, Rows.Get()));
        RewardsList.back()->SetReward(reward);
    }
}

// Clears the old highlight first, so at most one row is lit. The returned pointer belongs to a row
// that the next rebuild in Show destroys.
LeaderboardPopUpReward* RankList::Highlight(int rank) {
    for (const auto& row : RewardsList) row->HighLightReward(false);
    if (rank < 0 || RewardsList.empty()) return nullptr;
    const auto found = std::ranges::find_if(
        RewardsList, [rank](const auto& row) { return row->minRank <= rank && rank <= row->maxRank; });
    // With rows for 1, 2-10 and 11-100, rank 7 finds the second row, while rank 500 and rank 0 are
    // in no range and get the last one.
    LeaderboardPopUpReward* row = (found == RewardsList.end() ? RewardsList.back() : *found).Get();
    row->HighLightReward(true);
    return row;
}

// ---- The pop-up with all rewards ----

void SeasonRewardPopUp::Show() {
    const UserPvPData& player = OwnProfile();
    const bool has_fought = player.SeasonData.PlayFightInSeason;
    const int rank = player.SeasonLeaderboardRank;
    GetObject()->SetActive(true);
    Ranks->Show(player.SeasonLeaderboardPID(), player.SeasonIndex());
    SeasonReward->SetSeasonLeaderboardIcon(player.SeasonLeaderboardPID());
    SetWords(RankText, !has_fought ? Localise("LOC_ARENA_NORANK_TEXT")
                       : rank < 1  ? Localise("LOC_ARENA_SEASON_NO_RANK")
                                   : Localise("LOC_ARENA_PLACE", rank));
    // A player who hasn't fought passes -1, which lights no row. One who has fought but has no
    // rank passes 0, which no range starting at 1 contains, so the last row is lit.
    Ranks->Highlight(has_fought ? std::max(rank, 0) : -1);
    // Clearing the old timer first keeps a second Show from leaving two timers running, of which
    // only the newer could still be cleared.
    TimerManager::ClearTimer(dailyRewardTimerHandler);
    dailyRewardTimerHandler = TimerManager::AddTimer(1, 0, this, &SeasonRewardPopUp::UpdateTime);
    // Writes the time at once, without waiting for the timer's first call.
    UpdateTime();
}

void SeasonRewardPopUp::UpdateTime() {
    // After the end has passed, the last text stays.
    if (const auto left = LeftUntil(&GlobalSeasonLeaderboardData::DailyEndTimeUTC))
        SetWords(DailyRewardTimerText, UtilityMethods::LocaliseTimeSpanShot(*left));
}

void SeasonRewardPopUp::Hide() {
    // Closing through the popup is only used while the object is really visible; in the other
    // cases it is simply switched off.
    if (auto* popup = Get<engine::Popup>(); popup && GetObject()->ActiveInHierarchy())
        popup->Close();
    else
        GetObject()->SetActive(false);
}

void SeasonRewardPopUp::OnDisable() {
    TimerManager::ClearTimer(dailyRewardTimerHandler);
}

// ---- Time left ----

void SeasonLeaderboardTimer::SetTimer() {
    // Comes before the test for a fight, so a player who hasn't fought in this season is left with
    // no running timer, only the other text.
    ClearTimer();
    const bool has_fought = OwnProfile().SeasonData.PlayFightInSeason;
    SetShown(TimerObject, has_fought);
    SetShown(NextSeasonStartedText, !has_fought);
    if (!has_fought) return;
    activeSeasonTimerHandle = TimerManager::AddTimer(1, 0, this, &SeasonLeaderboardTimer::UpdateTime);
    UpdateTime();
}

void SeasonLeaderboardTimer::UpdateTime() {
    if (const auto left = LeftUntil(&GlobalSeasonLeaderboardData::SeasonEndTimeUTC))
        SetWords(SeasonTimer, UtilityMethods::LocaliseTimeSpan(*left));
}

void SeasonLeaderboardTimer::ShowTimer(bool show) {
    GetObject()->SetActive(show);
    if (!show) ClearTimer();
}

void SeasonLeaderboardTimer::ClearTimer() {
    TimerManager::ClearTimer(activeSeasonTimerHandle);
    // Several paths lead here, such as ShowTimer(false) and OnDisable. The empty handle keeps a
    // later call from using the old one again.
    activeSeasonTimerHandle = {};
}

// ---- Another leaderboard, and the end of the season ----

void SeasonLeaderboardUpgradeScreen::Show(unsigned oldSeasonLeaderboardPID, unsigned newSeasonLeaderboardPID) {
    Old->SetSeasonLeaderboardIcon(oldSeasonLeaderboardPID);
    New->SetSeasonLeaderboardIcon(newSeasonLeaderboardPID);
    GetObject()->SetActive(true);
}

void SeasonLeaderboardUpgradeScreen::OnClickBackButton() {
    ZXAudioManager::PlayOneShot(SoundEvent::BtnAlt);
    if (auto* popup = Get<engine::Popup>())
        popup->Close();
    else
        GetObject()->SetActive(false);
}

void SeasonEndPage::ShowSeason(int rank, std::vector<RewardData> rewards, const std::string& words) {
    const unsigned board = OwnProfile().LastSeasonLeaderoboardPID;
    SeasonReward->SetSeasonLeaderboardIcon(board);
    // Uses the leaderboard of the last season. The season index only helps RankList decide whether
    // its rows must be rebuilt. This must run before Highlight, which searches those rows.
    Ranks->Show(board, OwnProfile().SeasonIndex());
    Ranks->Highlight(rank);
    Won->Show(std::move(rewards));
    SetWords(Words, words);
    ZXAudioManager::PlayOneShot(SoundEvent::LeaderboardReward);
}

}  // namespace game
