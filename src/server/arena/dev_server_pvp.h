#pragma once
// The server's side of the arena: opponents (opponents.cpp), the results of fights (fights.cpp), seasons and
// leaderboards (seasons.cpp), and the player's public profile (dev_server_pvp.cpp).

#include "data/messages/arena.h"
#include "data/messages/player.h"
#include "data/messages/records.h"
#include "server/core/request_handler.h"

namespace game {

class ArenaTeamData;
class ContentLeagueData;

class DevServerPvP final
    : public ServerClass<DevServerPvP, MPvPPlayerRequest, MDoReroll, MPVPGetTutorialPlayerRequest, MPvPBattleEnter,
                         MPvPTrophiesLoseIfClose, MPvPBattleResult, MPvPResetRewardTimer, MPvPClaimMilestone,
                         MPvPResetLeague, MPvPTrohpyRewardAdd, MAssignSeason, MAddDailySeasonRewardOnEndTime,
                         MCollectDailySeasonReward, MPvPSeasonFinish, MPvPSeasonalLeaderboard, MPvPGlobalLeaderboard,
                         MPvPRegionLeaderboard, MPvPNameRegionUpdate, MPvPTeamUpdate, MReportProfaneName> {
public:
    // Returns the trophies for a defeat, also by leaving: 0 or negative, and never enough to drop to a lower league.
    static int GetTrophies(const ContentLeagueData& currentLeague, int playerTrophies, int enemyTrophies);
    // Return the reward for a victory, up to the daily limit of the league. The totals are what was won today.
    static int GetVictoryGold(unsigned currentLeaguePID, int totalGoldWin);
    static int GetVictoryKeys(unsigned currentLeaguePID, int totalKeysWin);

    // Returns whether the ratings of the teams differ by no more than a fifth.
    static bool IsOpponentRatingMatch(const ArenaTeamData& pvpTeamData, const std::vector<Team>& opponentTeam);
    // Adapts creatures that were stored by an older version, which had fewer levels.
    static void ConvertOldMonsterData_Ver20(const std::vector<std::shared_ptr<MonsterInitData>>& monsters);

    DESCRIBE(DevServerPvP)

private:
    static engine::Async<RewardData> ChargeReroll(PlayerRecords player);

    Reply<MPvPPlayerRequest> Serve(MPvPPlayerRequest::CMsg request, PlayerRecords player) override;
    Reply<MDoReroll> Serve(MDoReroll::CMsg request, PlayerRecords player) override;
    Reply<MPVPGetTutorialPlayerRequest> Serve(MPVPGetTutorialPlayerRequest::CMsg, PlayerRecords) override;

    Reply<MPvPBattleEnter> Serve(MPvPBattleEnter::CMsg request, PlayerRecords player) override;
    Reply<MPvPTrophiesLoseIfClose> Serve(MPvPTrophiesLoseIfClose::CMsg request, PlayerRecords player) override;
    Reply<MPvPBattleResult> Serve(MPvPBattleResult::CMsg request, PlayerRecords player) override;
    Reply<MPvPResetRewardTimer> Serve(MPvPResetRewardTimer::CMsg request, PlayerRecords player) override;
    Reply<MPvPClaimMilestone> Serve(MPvPClaimMilestone::CMsg request, PlayerRecords player) override;
    Reply<MPvPResetLeague> Serve(MPvPResetLeague::CMsg request, PlayerRecords player) override;
    Reply<MPvPTrohpyRewardAdd> Serve(MPvPTrohpyRewardAdd::CMsg request, PlayerRecords player) override;

    Reply<MAssignSeason> Serve(MAssignSeason::CMsg request, PlayerRecords player) override;
    Reply<MAddDailySeasonRewardOnEndTime> Serve(MAddDailySeasonRewardOnEndTime::CMsg request,
                                                PlayerRecords player) override;
    Reply<MCollectDailySeasonReward> Serve(MCollectDailySeasonReward::CMsg request, PlayerRecords player) override;
    Reply<MPvPSeasonFinish> Serve(MPvPSeasonFinish::CMsg request, PlayerRecords player) override;
    Reply<MPvPSeasonalLeaderboard> Serve(MPvPSeasonalLeaderboard::CMsg request, PlayerRecords player) override;
    Reply<MPvPGlobalLeaderboard> Serve(MPvPGlobalLeaderboard::CMsg request, PlayerRecords player) override;
    Reply<MPvPRegionLeaderboard> Serve(MPvPRegionLeaderboard::CMsg request, PlayerRecords player) override;

    Reply<MPvPNameRegionUpdate> Serve(MPvPNameRegionUpdate::CMsg request, PlayerRecords player) override;
    Reply<MPvPTeamUpdate> Serve(MPvPTeamUpdate::CMsg request, PlayerRecords player) override;
    Reply<MReportProfaneName> Serve(MReportProfaneName::CMsg request, PlayerRecords player) override;
};

}  // namespace game
