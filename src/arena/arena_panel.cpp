/*
 * Shows the player's league with its bar and the marks for gifts, and the daily rewards with their
 * countdown. SetLeague() comes first: it chooses leagueData, which the marks and the daily rewards
 * read without testing it for null. The bar and the marks share the scale of PlaceOnBar(), so they
 * line up. A timer ticks each second until the day is over and then asks the server for the new
 * day. The reply starts the timer again if the panel is active.
 */
#include "arena/arena_panel.h"

#include <algorithm>

#include "arena/own_profile.h"
#include "arena/pvp_arena_system.h"
#include "content/catalogue/arena.h"
#include "content/catalogue/content_layer.h"
#include "content/localisation/localise_count.h"
#include "content/util/time_text.h"
#include "core/optional_parts.h"
#include "data/rules/arena_rules.h"
#include "online/orvane_accounts.h"
#include "ui/popups/tool_tip_manager.h"

namespace game {

REGISTER(ProgressPip)
REGISTER(LeagueProgressPip)
REGISTER(ArenaPanel)

namespace {

using Leagues = std::vector<const ContentLeagueData*>;

// Nothing is sorted here: the order is that of the table. SetLeague() takes the element after the
// player's league as the next one, so it depends on this order.
Leagues AllLeagues() {  // the lowest one first
    Leagues leagues;
    for (const auto& [pid, league] : ContentLayer::GetTableContents<ContentLeagueData>()) leagues.push_back(league);
    return leagues;
}

// A league stored in the profile takes precedence over the trophies. If no league covers the
// trophies, a negative number gets the lowest league and any other the highest. `leagues` must not
// be empty.
const ContentLeagueData* LeagueOf(const UserPvPData& player, const Leagues& leagues) {
    if (player.CurrentLeaugePID != 0) return UtilityMethods::GetLeagueData(player.CurrentLeaugePID);
    if (const ContentLeagueData* league = UtilityMethods::GetLeagueAt(player.Trophies)) return league;
    return player.Trophies < 0 ? leagues.front() : leagues.back();
}

// Returns where on the league's bar this number of trophies is, from 0 to 1.
float PlaceOnBar(const ContentLeagueData& league, int trophies) {
    int end = league.MaxTrophies;
    if (end == std::numeric_limits<int>::max()) {
        // The top league has no end. Its bar goes on beyond the last gift, so that the number there stays readable.
        end = league.MinTrophies;
        for (const auto& [pid, gift] : ContentLayer::GetTableContents<ContentTrophyRoadData>())
            end = std::max(end, gift->TrophiesRequired);
        // Adds a quarter of the length. If the league begins at 4000 and the last gift needs 5000,
        // the end becomes 5250 and that gift sits at about 0.8.
        end += (end - league.MinTrophies) / 4;
    }
    // The + 1 keeps the bar just short of full at the league's last trophy and avoids a division
    // by zero if both ends are equal. From 100 to 199, 100 trophies give 0, 150 give 0.5 and 199
    // give 0.99.
    return engine::Clamp01(float(trophies - league.MinTrophies) / float(end - league.MinTrophies + 1));
}

}  // namespace

// ---- Marks ----

void LeagueProgressPip::SetPipe(int minTrophy, int maxTrophy) {
    MinTrophy = minTrophy;
    MaxTrophy = maxTrophy;
    // RefreshPips() takes an inactive mark as the end of the row, so a mark in use must be active.
    GetObject()->SetActive(true);
}
void LeagueProgressPip::SetPipeOn(float fillAmount) {
    SetShown(On, true);
    if (OnPipImage) OnPipImage->SetFillAmount(fillAmount);
}
void LeagueProgressPip::SetPipeOff() {
    SetShown(On, false);
}

// ---- The league ----

void ArenaPanel::SetLeague() {
    const UserPvPData& player = OwnProfile();
    const Leagues leagues = AllLeagues();
    const int trophies = player.Trophies;
    PvPArenaSystem& arena = *PvPArenaSystem::Instance();
    arena.CurrentLeagueData = leagueData = LeagueOf(player, leagues);
    // Without a league, the labels, marks and daily rewards keep what they show.
    if (!leagueData) return;
    SetWords(LeagueName, Localise(leagueData->LeagueName));
    HangBadge(ArenaBadge, arena.GetArenaPrefab(leagueData->LeagueName));

    const auto place = std::ranges::find(leagues, leagueData);
    // A league missing from the list is treated as the top one, since there is no next element to
    // read. The test for end() must come first, as place + 1 is not valid there.
    const bool is_top = place == leagues.end() || place + 1 == leagues.end();
    SetShown(NextLeagueImage, !is_top);
    if (is_top) {
        trophiesRequiredToNextLeague = leagueData->MaxTrophies - trophies;
        SetWords(Trophies, UtilityMethods::LocaliseNumberSeperators(trophies));
        const ContentLeagueData* next = player.LeagueAfterSeason();
        SetWords(LeagueTrophies, next ? Localise("LOC_ARENA_AT_THE_TOP", WriteCount(next->MinTrophies)) : "");
    } else {
        const ContentLeagueData& next = **(place + 1);
        nextLeagueName = next.LeagueName;
        trophiesRequiredToNextLeague = next.MinTrophies - trophies;
        SetPicture(NextLeagueImage, arena.GetArenaSprite(next.LeagueName));
        SetWords(Trophies, UtilityMethods::LocaliseNumberSeperators(trophies) + " / " +
                               UtilityMethods::LocaliseNumberSeperators(next.MinTrophies));
        SetWords(LeagueTrophies,
                 Localise("LOC_ARENA_MAIN_PROGRESSBARINFO", trophiesRequiredToNextLeague, next.MinTrophies));
    }
    if (LeagueProgress) LeagueProgress->SetValue(PlaceOnBar(*leagueData, trophies));
    // SetPips() has to run before RefreshPips(), which reads the ranges and the active marks that
    // it sets.
    SetPips();
    RefreshPips();
    SetDailyRewardStatus();
}

// Places each mark by the trophies that its gift needs.
void ArenaPanel::SetPips() {
    // Puts out and hides the marks of an earlier call, since this league may need fewer.
    for (const auto& pip : ProgressPips) {
        pip->SetPipeOff();
        pip->GetObject()->SetActive(false);
    }
    size_t count = 0;
    int before = leagueData->MinTrophies;
    for (const auto& [pid, milestone] : ContentLayer::GetTableContents<ContentTrophyRoadData>()) {
        const int needed = milestone->TrophiesRequired;
        if (needed < leagueData->MinTrophies || needed > leagueData->MaxTrophies) continue;
        if (count == ProgressPips.size()) break;
        LeagueProgressPip& pip = *ProgressPips[count++];
        // Each mark reaches from the gift before it to its own, and the first starts at the
        // league's minimum. In a league from 100 with gifts at 120 and 160, the marks cover 100 to
        // 120 and 120 to 160. This needs a table that lists the gifts by rising trophies.
        pip.SetPipe(std::exchange(before, needed), needed);
        const float part = PlaceOnBar(*leagueData, needed);
        engine::RectTransform& rect = *pip.Get<engine::RectTransform>();
        // With both anchors at the same horizontal part, the mark stays at that point of its
        // parent, whatever the parent's width.
        rect.SetAnchorMin({part, rect.AnchorMin().y});
        rect.SetAnchorMax({part, rect.AnchorMax().y});
    }
}

void ArenaPanel::RefreshPips() {
    const int trophies = OwnProfile().Trophies;
    for (const auto& pip : ProgressPips) {
        if (!pip->GetObject()->ActiveSelf()) return;
        const int length = pip->MaxTrophy - pip->MinTrophy;
        const bool is_behind = pip->MaxTrophy < trophies;
        // With 130 trophies, a mark from 100 to 120 is full, and one from 120 to 160 is filled to
        // 0.25 and ends the loop. The marks after it stay as SetPips() left them, unlit. A gift at
        // the league's minimum has length 0 and counts as full, which avoids a division by zero.
        pip->SetPipeOn(is_behind || length <= 0 ? 1
                                                : engine::Clamp01(float(trophies - pip->MinTrophy) / float(length)));
        if (!is_behind) return;
    }
}

void ArenaPanel::ShowLeagueProgressToolTip() const {
    if (!leagueData || leagueData->GetLeagueCategory() == LeagueCategory::Champion) return;
    ToolTipManager::Instance()->Show(
        LocaliseCount("LOC_TOOLTIP_ARENA_TROPHIES", trophiesRequiredToNextLeague, Localise(nextLeagueName)),
        LeagueProgressObject->Get<engine::RectTransform>(), {}, false);
}

// ---- Rewards for today's victories ----

void ArenaPanel::SetDailyRewardStatus() {
    ClearTimer();
    for (const auto& display : {DailyReward, DailyRewardMaxed}) SetShown(display, false);
    // Fills the labels at once, without a request even if the day is over. Only the timer may ask,
    // a second later, so a reply that brings no new time can't cause an immediate second request.
    UpdateRewardTime(false);
    RewardRefreshTimerHandle = TimerManager::AddTimer(1, 0, this, [this] { UpdateRewardTime(true); });
}

void ArenaPanel::ClearTimer() {
    TimerManager::ClearTimer(RewardRefreshTimerHandle);
    RewardRefreshTimerHandle = {};
}

void ArenaPanel::UpdateRewardTime(bool sendRequest) {
    const UserPvPData& player = OwnProfile();
    const double rest = player.NextDailyRewardTime - TimerManager::GetNonCheatTime();
    if (rest > 0) {
        const bool has_all =
            player.TotalGoldWin >= leagueData->MaxDailyGold && player.TotalKeysWin >= leagueData->MaxDailyKeys;
        if (has_all)
            ShowDailyRewardMaxed(UtilityMethods::LocaliseTimeSpan(engine::TimeSpan::FromSeconds(rest)));
        else
            ShowDailyReward();
    } else if (sendRequest) {
        // The timer must stop before the request, or it would send another one each second until
        // the reply arrives.
        ClearTimer();
        Dispatcher::Send(MPvPResetRewardTimer::CMsg{.UserID = OrvaneAccounts::UserID()});
    } else {
        ShowDailyReward();  // of the new day, which the server will confirm in a moment
    }
}

void ArenaPanel::ShowDailyReward() {
    const auto progress = [](int won, int most) {
        // Winnings above the limit are shown as the limit: 120 of 100 reads 100/100. `most` must
        // not be negative, because clamp() needs ordered bounds.
        return UtilityMethods::LocaliseNumberSeperators(std::clamp(won, 0, most)) + "/" +
               UtilityMethods::LocaliseNumberSeperators(most);
    };
    SetShown(DailyReward, true);
    SetShown(DailyRewardMaxed, false);
    const bool is_new_day = OwnProfile().NextDailyRewardTime <= TimerManager::GetNonCheatTime();
    // Once the day is over, the stored totals are still those of the old day until the reply
    // replaces them, so zeros are shown.
    const int gold = is_new_day ? 0 : *OwnProfile().TotalGoldWin, keys = is_new_day ? 0 : *OwnProfile().TotalKeysWin;
    SetWords(GoldAmount, progress(gold, leagueData->MaxDailyGold));
    SetWords(KeyAmount, progress(keys, leagueData->MaxDailyKeys));
}

void ArenaPanel::ShowDailyRewardMaxed(const std::string& timeInString) {
    SetShown(DailyReward, false);
    SetShown(DailyRewardMaxed, true);
    SetWords(Timer, timeInString);
}

engine::Routine ArenaPanel::Handle(MPvPResetRewardTimer::SMsg reply) {
    UserPvPData& player = OwnProfile();
    player.NextDailyRewardTime = reply.NextDailyRewardTime;
    player.TotalGoldWin = reply.Gold;
    player.TotalKeysWin = reply.Keys;
    player.TotalBattlePlayedToday = reply.BattlePlayedToday;
    // An inactive panel takes over the numbers but starts no timer. SetLeague() starts one when it
    // is called.
    if (GetObject()->ActiveInHierarchy()) SetDailyRewardStatus();
    co_return;
}

}  // namespace game
