#pragma once
// Messages about battles against other players' teams, and about the seasons and ranks of the arena.

#include <memory>
#include <optional>

#include "content/catalogue/reward_data.h"
#include "core/messages/define.h"
#include "data/records/arena_battle_result.h"
#include "data/records/player_request_response.h"
#include "data/records/season_data.h"
#include "data/records/trophy_road_reward_status.h"

namespace game {

// clang-format off

// ---- Opponents and battles ----

MESSAGE(MPvPPlayerRequest,
    REQUEST(bool FindRealOpponents = false, ReduceRerollCost = false;)
    REPLY(std::vector<PlayerRequestResponse> Players; std::optional<RewardData> RerollReward;))  // the price, if any
MESSAGE(MPVPGetTutorialPlayerRequest, REQUEST() REPLY(std::optional<PlayerRequestResponse> Player;))
MESSAGE(MDoReroll, REQUEST() REPLY(std::optional<RewardData> RerollReward;))
MESSAGE(MPvPBattleEnter, REQUEST(int OpponentTrophies = 0;) REPLY(int TrophyToLoseIfClose = 0;))
MESSAGE(MPvPBattleResult,
    REQUEST(int GlobalSeasonDay = 0; ArenaBattleResult BattleResult;)
    REPLY(
        RewardData EarnedTrophies;  // 0 or below after a defeat
        std::optional<RewardData> GoldReward, KeysReward;
        unsigned CurrentLeaugePID = 0;
        double NextDailyRewardTime = 0;
        int TotalGoldWin = 0, TotalKeysWin = 0, TotalBattlePlayedToday = 0;
        int SeasonTrophies = 0;
        bool PlayFightInSeason = false;
        int LastDailyReceiveDay = 0;
        std::vector<unsigned> ClaimMilestonePIDs;))

// ---- The player's record ----

MESSAGE(MPvPTeamUpdate, REQUEST(std::string Teams;))
MESSAGE(MPvPNameRegionUpdate, REQUEST(std::string Name, Region, Avatar;))
MESSAGE(MPvPClaimMilestone,
    REQUEST(unsigned MilestonePID = 0;)
    REPLY(bool Success = false; unsigned MilestonePID = 0; std::vector<RewardData> Rewards;))
MESSAGE(MPvPTrohpyRewardAdd, REQUEST(TrophyRoadRewardStatus RewardStatus;))
MESSAGE(MPvPResetLeague,
    REQUEST()
    REPLY(int Trophies = 0; unsigned CurrentLeaugePID = 0; std::vector<unsigned> ResetMilestonesPID;))
MESSAGE(MPvPResetRewardTimer,
    REQUEST()
    REPLY(double NextDailyRewardTime = 0; int Gold = 0, Keys = 0, BattlePlayedToday = 0;))

// ---- Seasons ----

MESSAGE(MAssignSeason,
    REQUEST(std::shared_ptr<GlobalSeasonLeaderboardData> GlobalSeasonData;)
    REPLY(std::optional<UserArenaSeasonData> ActiveSeasonData;))
MESSAGE(MAddDailySeasonRewardOnEndTime,
    REQUEST(std::shared_ptr<UserSeasonLeaderboardRankData> RankData;
            std::shared_ptr<GlobalSeasonLeaderboardData> GlobalSeasonData;)
    REPLY(int LastDailyReceiveDay = 0; std::optional<RewardData> DailyReward;))
MESSAGE(MCollectDailySeasonReward,
    REQUEST(std::shared_ptr<UserSeasonLeaderboardRankData> RankData;
            std::shared_ptr<GlobalSeasonLeaderboardData> GlobalSeasonData;)
    REPLY(int LastDailyReceiveDay = 0; std::vector<RewardData> collectedRewards;))
MESSAGE(MPvPSeasonFinish,
    REQUEST(std::shared_ptr<UserSeasonLeaderboardRankData> RankData;
            std::shared_ptr<GlobalSeasonLeaderboardData> GlobalSeasonData;)
    REPLY(
        std::string ChestName;
        int Rank = 0;
        std::vector<RewardData> SeasonRewards, PendingDailyRewards;
        unsigned LastSeasonLeaderboardPID = 0;
        UserArenaSeasonData NewSeasonData;))

MESSAGE(MPvPGlobalLeaderboard, REQUEST() REPLY(std::string GlobalTopPlayers;))
MESSAGE(MPvPRegionLeaderboard, REQUEST() REPLY(std::string RegionTopPlayers;))
MESSAGE(MPvPSeasonalLeaderboard, REQUEST() REPLY(std::string SeasonTopPlayers;))

// clang-format on

}  // namespace game
