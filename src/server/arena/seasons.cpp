// Rewards for a season of the arena, and the leaderboards.

#include "content/catalogue/arena.h"
#include "data/records/user_pvp_data.h"
#include "data/rules/arena_rules.h"
#include "server/arena/dev_server_pvp.h"
#include "server/core/dev_server.h"
#include "server/core/dev_server_pending_rewards.h"
#include "server/core/dev_server_rewards.h"

namespace game {
namespace {

// The season requests carry the global season with them, and this check turns away a missing or
// nonexistent one before its day or data is used. LastDailyReceiveDay links the daily requests:
// collecting moves it to today, while the request at the end of a day does so only for players who
// haven't fought. Finishing a season settles the old one before the new one is set. The
// leaderboard requests only pass on what the cloud answers.
bool Runs(const std::shared_ptr<GlobalSeasonLeaderboardData>& season) {
    return season && season->IsSeasonExist();
}

}  // namespace

Reply<MAssignSeason> DevServerPvP::Serve(MAssignSeason::CMsg request, PlayerRecords player) {
    if (!Runs(request.GlobalSeasonData)) co_return MAssignSeason::SMsg{};
    const auto profile = co_await player.LoadData<UserPvPData>();
    profile->SetSeason(*request.GlobalSeasonData);
    profile->SetDirty();
    co_return MAssignSeason::SMsg{.ActiveSeasonData = profile->SeasonData};
}

Reply<MAddDailySeasonRewardOnEndTime> DevServerPvP::Serve(MAddDailySeasonRewardOnEndTime::CMsg request,
                                                          PlayerRecords player) {
    MAddDailySeasonRewardOnEndTime::SMsg reply;
    if (!Runs(request.GlobalSeasonData)) co_return reply;
    const int today = request.GlobalSeasonData->Day;
    const auto profile = co_await player.LoadData<UserPvPData>();
    if (profile->SeasonData.PlayFightInSeason) {
        // The reward is for the day that has just ended: if today is day 5, the rank on day 4
        // decides.
        const int rank = profile->RankOn(today - 1, request.RankData.get());
        const RankReward reward = UtilityMethods::GetRankReward(profile->SeasonLeaderboardPID(), rank);
        // Only announces the reward. Nothing is applied and the day isn't moved on, which is left
        // to MCollectDailySeasonReward.
        reply.DailyReward = RewardData{.RewardType = reward.DailyReward,
                                       .Quantity = reward.DailyRewardAmount,
                                       .TrackingSource = RewardSourceType::DailySeasonRewardOnEndTime};
    } else {
        // Without a fight in the season there is nothing to collect, so today is marked as settled
        // at once.
        profile->SeasonData.LastDailyReceiveDay = today;
        profile->SetDirty();
    }
    reply.LastDailyReceiveDay = profile->SeasonData.LastDailyReceiveDay;
    co_return reply;
}

Reply<MCollectDailySeasonReward> DevServerPvP::Serve(MCollectDailySeasonReward::CMsg request, PlayerRecords player) {
    const auto profile = co_await player.LoadData<UserPvPData>();
    UserArenaSeasonData& season = profile->SeasonData;
    // Starts with the stored day, so that the client gets it back unchanged if no season runs.
    MCollectDailySeasonReward::SMsg reply{.LastDailyReceiveDay = season.LastDailyReceiveDay};
    if (!Runs(request.GlobalSeasonData)) co_return reply;
    const int today = request.GlobalSeasonData->Day;
    if (season.PlayFightInSeason)
        reply.collectedRewards = co_await DevServerRewards::ApplyRewards(
            player, profile->GetMissingDailyRewards(request.RankData.get(), false, today));
    // Moves on even if the player hasn't fought, but only after the rewards are applied: if that
    // throws, this line isn't reached.
    season.LastDailyReceiveDay = today;
    profile->SetDirty();
    reply.LastDailyReceiveDay = today;
    co_return reply;
}

Reply<MPvPSeasonFinish> DevServerPvP::Serve(MPvPSeasonFinish::CMsg request, PlayerRecords player) {
    const auto profile = co_await player.LoadData<UserPvPData>();
    MPvPSeasonFinish::SMsg reply;
    // Players without a fight get no rewards and no rank, but the change of season below still
    // happens for them.
    if (profile->SeasonData.PlayFightInSeason) {
        reply.PendingDailyRewards = profile->GetMissingDailyRewards(request.RankData.get(), true, 0);
        // The rank on the last day of the season decides the final reward.
        reply.Rank = profile->RankOn(profile->Season().TotalDaysInSeason, request.RankData.get());
        const RankReward reward = UtilityMethods::GetRankReward(profile->SeasonLeaderboardPID(), reply.Rank);
        reply.SeasonRewards = reward.SeasonReward.GetRewards(RewardSourceType::SeasonalLeaderboard);
        reply.ChestName = reward.SeasonReward.GetChestName();
        for (auto* rewards : {&reply.SeasonRewards, &reply.PendingDailyRewards})
            *rewards = co_await DevServerRewards::ApplyRewards(player, std::move(*rewards));
    }
    // Must come before Reset, while the profile still holds the season that has ended. The rewards
    // above need that season too.
    reply.LastSeasonLeaderboardPID = profile->LastSeasonLeaderoboardPID = profile->SeasonLeaderboardPID();
    profile->SeasonData.Reset();
    // If no new season runs, the season data stays reset, and the reply shows it that way.
    if (Runs(request.GlobalSeasonData)) profile->SetSeason(*request.GlobalSeasonData);
    reply.NewSeasonData = profile->SeasonData;
    // What is left from the champion league is stashed as pending rewards, not applied now like
    // the two lists above.
    if (auto unclaimed = profile->ResetChampionLeague(); !unclaimed.empty())
        co_await DevServerPendingRewards::StashIt(player, std::move(unclaimed));
    profile->SetDirty();
    // Waits for the push, so the ranks aren't reset in the cloud before the profile is written.
    // The user ID is captured by value, because the callback may outlive this request.
    player.AfterPush([user = request.UserID] { DevServer::SendResetUserLeaderboardRanksRequest(user); });
    co_return reply;
}

// ---- Leaderboards ----

Reply<MPvPSeasonalLeaderboard> DevServerPvP::Serve(MPvPSeasonalLeaderboard::CMsg request, PlayerRecords) {
    // Here and in the two requests below, a cloud that doesn't answer gives an empty text, not a
    // refusal.
    co_return MPvPSeasonalLeaderboard::SMsg{
        .SeasonTopPlayers = (co_await DevServer::SendSeasonalLeaderboardRequest(request.UserID)).value_or("")};
}
Reply<MPvPGlobalLeaderboard> DevServerPvP::Serve(MPvPGlobalLeaderboard::CMsg request, PlayerRecords) {
    co_return MPvPGlobalLeaderboard::SMsg{
        .GlobalTopPlayers = (co_await DevServer::SendGlobalLeaderboardRequest(request.UserID)).value_or("")};
}
Reply<MPvPRegionLeaderboard> DevServerPvP::Serve(MPvPRegionLeaderboard::CMsg request, PlayerRecords) {
    co_return MPvPRegionLeaderboard::SMsg{
        .RegionTopPlayers = (co_await DevServer::SendRegionalLeaderboardRequest(request.UserID)).value_or("")};
}

}  // namespace game
