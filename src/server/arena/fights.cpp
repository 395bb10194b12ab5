// The results of fights in the arena: trophies, coins and keys, the league, and milestones of the trophy road.

#include <algorithm>

#include "content/catalogue/arena.h"
#include "content/types/object_type.h"
#include "data/layer/pvp_battle_data.h"
#include "data/records/user_pvp_data.h"
#include "data/rules/arena_rules.h"
#include "data/rules/lookup.h"
#include "data/rules/stats.h"
#include "navigation/busy.h"
#include "online/clock/timer_manager.h"
#include "server/arena/dev_server_pvp.h"
#include "server/arena/leagues.h"
#include "server/core/dev_server.h"
#include "server/core/dev_server_pending_rewards.h"
#include "server/core/dev_server_rewards.h"
#include "server/quests/dev_server_quests.h"
#include "server/users/letters.h"

namespace game {

// Returns the first league of the Champion category, or null if the content has none.
const ContentLeagueData* arena::TopLeague() {
    return UtilityMethods::FirstRecord<ContentLeagueData>(
        [](const auto& league) { return league.GetLeagueCategory() == LeagueCategory::Champion; });
}

// Tests the top league first and by its minimum alone, so no count is too high for it. If it
// starts at 4000, then 4000 and 9000 both belong to it, while 3999 is looked up among the leagues.
// Throws if that finds none.
const ContentLeagueData& arena::LeagueFor(int trophies) {
    const ContentLeagueData* top = TopLeague();
    if (top && trophies >= top->MinTrophies) return *top;
    const ContentLeagueData* league = UtilityMethods::GetLeagueAt(trophies);
    if (!league) throw std::out_of_range("There is no league for " + std::to_string(trophies) + " trophies");
    return *league;
}

// The league stored in the profile takes precedence over the trophies. They decide only if the
// stored PID matches no league, and then LeagueFor may throw.
const ContentLeagueData& arena::LeagueOf(const UserPvPData& profile) {
    const ContentLeagueData* league = UtilityMethods::GetLeagueData(profile.CurrentLeaugePID);
    return league ? *league : LeagueFor(profile.Trophies);
}

// Makes milestones claimable once `trophies` suffice, and returns those that changed in this call.
// Only Incomplete ones can change, so a milestone already at Claim or Complete isn't reported
// again. With 500 trophies, a completed milestone at 300 and new ones at 400 and 600, it returns
// the one at 400.
std::vector<unsigned> arena::ReachMilestones(UserPvPData& profile, int trophies) {
    std::vector<TrophyRoadRewardStatus> road = *profile.RewardStatus;
    std::vector<unsigned> reached;
    for (const auto& [pid, milestone] : ContentLayer::GetTableContents<ContentTrophyRoadData>()) {
        TrophyRoadRewardStatus* status = TrophyRoadRewardStatus::Find(road, pid);
        // Milestones that the profile doesn't know yet get an entry, even if they aren't reached.
        // Adding one may move the list in memory, so a status pointer mustn't be kept for the next
        // round of the loop.
        if (!status) status = &road.emplace_back(TrophyRoadRewardStatus{.PID = pid, .Status = "Incomplete"});
        if (status->GetRewardStatus() != eMilestoneRewardState::Incomplete || trophies < milestone->TrophiesRequired)
            continue;
        status->Status = "Claim";
        reached.push_back(pid);
    }
    profile.RewardStatus = std::move(road);
    return reached;
}

using arena::LeagueFor;
using arena::LeagueOf;

namespace {

RewardData Earned(int type, int quantity) {
    return {.RewardType = type, .Quantity = quantity, .TrackingSource = RewardSourceType::Arena};
}

// Clears the daily totals once the stored time has come, and sets the next one. Must run before
// the totals are compared with a daily limit, or winnings of a past day would reduce today's.
void BeginDayIfDue(UserPvPData& profile) {
    if (profile.NextDailyRewardTime > TimerManager::GetNonCheatTime()) return;
    profile.TotalGoldWin = 0;
    profile.TotalKeysWin = 0;
    profile.TotalBattlePlayedToday = 0;
    profile.NextDailyRewardTime = TimerManager::GetDateTimeUTCInDouble(1);
}

void CountForSeason(UserPvPData& profile, int trophies, int day) {
    if (!profile.IsSeasonExist()) return;
    UserArenaSeasonData& season = profile.SeasonData;
    // The season's trophies stop at zero: 5 with a loss of 8 gives 0, not -3.
    season.SeasonTrophies = std::max(season.SeasonTrophies + trophies, 0);
    // The rest applies to the first fight of the season outside the tutorial. Trophies have been
    // counted by then in either case.
    if (season.PlayFightInSeason || IsTutorialRunning()) return;
    if (day != 0) season.LastDailyReceiveDay = day;
    season.PlayFightInSeason = true;
}

}  // namespace

int DevServerPvP::GetTrophies(const ContentLeagueData& currentLeague, int playerTrophies, int enemyTrophies) {
    return UtilityMethods::GetTrophyLoss(currentLeague, playerTrophies, enemyTrophies);
}

// Pays what is left of the daily limit if that is less than the league's prize. With a prize of 50
// and a limit of 200, 180 won so far leaves 20, and 230 leaves 0. The inner max keeps the upper
// bound from dropping below 0, which std::clamp doesn't allow. An unknown league pays nothing.
int DevServerPvP::GetVictoryGold(unsigned currentLeaguePID, int totalGoldWin) {
    const ContentLeagueData* league = UtilityMethods::GetLeagueData(currentLeaguePID);
    return league ? std::clamp(league->GoldVictory, 0, std::max(league->MaxDailyGold - totalGoldWin, 0)) : 0;
}

// Works like GetVictoryGold, with the league's prize and daily limit for keys.
int DevServerPvP::GetVictoryKeys(unsigned currentLeaguePID, int totalKeysWin) {
    const ContentLeagueData* league = UtilityMethods::GetLeagueData(currentLeaguePID);
    return league ? std::clamp(league->KeysVictory, 0, std::max(league->MaxDailyKeys - totalKeysWin, 0)) : 0;
}

// ---- A fight, from its start to its result ----

Reply<MPvPBattleEnter> DevServerPvP::Serve(MPvPBattleEnter::CMsg request, PlayerRecords player) {
    const auto profile = co_await player.LoadData<UserPvPData>();
    // The price of leaving is fixed when the fight starts. MPvPTrophiesLoseIfClose collects it,
    // and MPvPBattleResult cancels it.
    profile->TrophyToLoseIfClose = GetTrophies(LeagueOf(*profile), profile->Trophies, request.OpponentTrophies);
    profile->SetDirty();
    co_return MPvPBattleEnter::SMsg{.TrophyToLoseIfClose = profile->TrophyToLoseIfClose};
}

Reply<MPvPTrophiesLoseIfClose> DevServerPvP::Serve(MPvPTrophiesLoseIfClose::CMsg request, PlayerRecords player) {
    const auto profile = co_await player.LoadData<UserPvPData>();
    // Taking the stake also clears it, so a repeated request costs nothing more. A free exit
    // clears it too, but then no trophies are taken.
    const int at_stake = std::exchange(profile->TrophyToLoseIfClose, 0);
    if (at_stake < 0) profile->SetDirty();
    RewardData lost = Earned(ZXObjectType::Trophy, request.IsFree ? 0 : at_stake);
    if (lost.Quantity < 0) lost = co_await DevServerRewards::ApplyReward(player, std::move(lost));
    co_return MPvPTrophiesLoseIfClose::SMsg{.Trophies = std::move(lost)};
}

Reply<MPvPBattleResult> DevServerPvP::Serve(MPvPBattleResult::CMsg request, PlayerRecords player) {
    const auto profile = co_await player.LoadData<UserPvPData>();
    const ContentLeagueData& league = LeagueOf(*profile);
    const bool won = request.BattleResult.IsPlayerWon();
    // Kept from before the fight, as the trophies are changed further down by ApplyReward.
    const int before = profile->Trophies;

    const int change = UtilityMethods::GetTrophyChange(league, before, PvPBattleData::Instance()->Trophies, won);
    MPvPBattleResult::SMsg reply;
    // A defeat can't take the player below the minimum of the league. With 1010 trophies, a
    // minimum of 1000 and a change of -25, the loss is cut to 10.
    reply.EarnedTrophies = Earned(ZXObjectType::Trophy, std::max(change, league.MinTrophies - before));
    if (won) {
        BeginDayIfDue(*profile);
        const int gold = GetVictoryGold(league.PID, profile->TotalGoldWin);
        const int keys = GetVictoryKeys(league.PID, profile->TotalKeysWin);
        // The totals grow by the amounts paid, already cut to the limit, so the next victory sees
        // what is really left.
        profile->TotalGoldWin += gold;
        profile->TotalKeysWin += keys;
        reply.GoldReward = Earned(ZXObjectType::SoftCurrency, gold);
        reply.KeysReward = Earned(ZXObjectType::Key, keys);
    }
    profile->TotalBattlePlayedToday += 1;
    // Counts the trophies after the cut above. This has to come before the reward is moved into
    // ApplyReward.
    CountForSeason(*profile, reply.EarnedTrophies.Quantity, request.GlobalSeasonDay);

    // The trophies aren't applied yet, so the new count is worked out here for the league and the
    // milestones. It matches the cut above: 1010 - 25 is raised to 1000.
    const int after = std::max(league.MinTrophies, before + change);
    profile->CurrentLeaugePID = LeagueFor(after).PID;
    reply.ClaimMilestonePIDs = arena::ReachMilestones(*profile, after);
    // The fight is over, so closing the game from here on costs no trophies.
    profile->TrophyToLoseIfClose = 0;
    reply.EarnedTrophies = co_await DevServerRewards::ApplyReward(player, std::move(reply.EarnedTrophies));
    // Gold and keys are set after a victory only. After a defeat both are empty and skipped.
    for (auto* reward : {&reply.GoldReward, &reply.KeysReward})
        if (*reward) *reward = co_await DevServerRewards::ApplyReward(player, std::move(**reward));

    // Copied after the day, the season and the league have been brought up to date, so the client
    // gets the new state.
    reply.CurrentLeaugePID = profile->CurrentLeaugePID;
    reply.NextDailyRewardTime = profile->NextDailyRewardTime;
    reply.TotalGoldWin = profile->TotalGoldWin;
    reply.TotalKeysWin = profile->TotalKeysWin;
    reply.TotalBattlePlayedToday = profile->TotalBattlePlayedToday;
    reply.SeasonTrophies = profile->SeasonData.SeasonTrophies;
    reply.PlayFightInSeason = profile->SeasonData.PlayFightInSeason;
    reply.LastDailyReceiveDay = profile->SeasonData.LastDailyReceiveDay;
    co_await WriteDueLetters(player);  // some are sent once the player has enough trophies

    const bool ranked = profile->IsSeasonExist() && !IsTutorialRunning();
    // The user ID is copied into the callback, because the callback can run after this handler has
    // finished.
    if (ranked) player.AfterPush([user = request.UserID] { DevServer::SendUpdateTopPlayersLeaderboardRequest(user); });
    std::vector<Stats::StatArgs> deeds;
    // A victory counts as two deeds, a win and a fight played. A defeat counts as a fight played.
    if (won) deeds.push_back({request.UserID, StatType::DefeatArena, 1});
    deeds.push_back({request.UserID, StatType::PlayArena, 1});
    co_await DevServerQuests::Count(player, std::move(deeds));
    co_return reply;
}

// Starts a new day if it is due and reports the totals. Before that time, they come back
// unchanged.
Reply<MPvPResetRewardTimer> DevServerPvP::Serve(MPvPResetRewardTimer::CMsg, PlayerRecords player) {
    const auto profile = co_await player.LoadData<UserPvPData>();
    BeginDayIfDue(*profile);
    co_return MPvPResetRewardTimer::SMsg{.NextDailyRewardTime = profile->NextDailyRewardTime,
                                         .Gold = profile->TotalGoldWin,
                                         .Keys = profile->TotalKeysWin,
                                         .BattlePlayedToday = profile->TotalBattlePlayedToday};
}

// ---- Milestones of the trophy road, and falling back to a lower league ----

Reply<MPvPClaimMilestone> DevServerPvP::Serve(MPvPClaimMilestone::CMsg request, PlayerRecords player) {
    const auto profile = co_await player.LoadData<UserPvPData>();
    const auto* milestone = ContentLayer::GetDataObject<ContentTrophyRoadData>(request.MilestonePID);
    std::vector<TrophyRoadRewardStatus> road = *profile->RewardStatus;
    TrophyRoadRewardStatus* status = TrophyRoadRewardStatus::Find(road, request.MilestonePID);
    MPvPClaimMilestone::SMsg reply{.MilestonePID = request.MilestonePID};
    // A milestone that is unknown, not reached or already claimed gets a reply without rewards,
    // and the profile stays as it is.
    if (!milestone || !status || status->GetRewardStatus() != eMilestoneRewardState::Claim) co_return reply;
    // Set before the rewards are paid, so that another claim for this milestone fails the check
    // above. It must also precede the move, since `status` points into `road`.
    status->Status = "Complete";
    profile->RewardStatus = std::move(road);
    reply.Success = true;
    reply.Rewards =
        co_await DevServerRewards::ApplyRewards(player, milestone->Rewards.GetRewards(RewardSourceType::Arena));
    co_return reply;
}

Reply<MPvPResetLeague> DevServerPvP::Serve(MPvPResetLeague::CMsg, PlayerRecords player) {
    const auto profile = co_await player.LoadData<UserPvPData>();
    const LeagueCategory fallback = LeagueOf(*profile).GetFallbackLeagueCategory();
    // Takes the first league of the fallback category. If there is none, the reply holds the
    // unchanged trophies and league.
    const auto* league = UtilityMethods::FirstRecord<ContentLeagueData>(
        [&](const auto& league) { return league.GetLeagueCategory() == fallback; });
    MPvPResetLeague::SMsg reply;
    if (league) {
        // FallBack changes the profile, fills in the milestones that were reset, and returns
        // rewards the player hadn't claimed. These go to the stash so that they aren't lost.
        auto unclaimed = profile->FallBack(*league, "LOC_ARENA_LEFT_UPSTAIRS", reply.ResetMilestonesPID);
        if (!unclaimed.empty()) co_await DevServerPendingRewards::StashIt(player, std::move(unclaimed));
    }
    reply.Trophies = profile->Trophies;
    reply.CurrentLeaugePID = profile->CurrentLeaugePID;
    co_return reply;
}

Reply<MPvPTrohpyRewardAdd> DevServerPvP::Serve(MPvPTrohpyRewardAdd::CMsg request, PlayerRecords player) {
    const auto profile = co_await player.LoadData<UserPvPData>();
    profile->RewardStatus->push_back(request.RewardStatus);
    // The entry was added in place, while other methods here assign a whole new list, so the
    // change is announced by hand.
    profile->RewardStatus.Notify();
}

}  // namespace game
