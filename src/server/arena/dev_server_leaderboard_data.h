#pragma once
// The season of the arena, and the player's ranks in it. Whenever the cloud changes them, the client hears of it.

#include "data/messages/records.h"
#include "online/clock/every_midnight.h"
#include "server/core/request_handler.h"

namespace game {

class DevServerLeaderboardData final
    : public ServerClass<DevServerLeaderboardData, MGlobalSeasonLeaderboardData, MUserSeasonLeaderboardRankData> {
public:
    static constexpr const char* LeaderboardRankDataPath = "user_season_leaderboard_rank_data/{0}/";
    static constexpr const char* GlobalSeasonLeaderboardDataPath = "leaderboard_top_players/global/ActiveSeason/";

    static void Cleanup();  // ends the watch for news

    DESCRIBE(DevServerLeaderboardData)

private:
    // No text: there is none.
    Reply<MGlobalSeasonLeaderboardData> Serve(MGlobalSeasonLeaderboardData::CMsg request,
                                              PlayerRecords player) override;
    Reply<MUserSeasonLeaderboardRankData> Serve(MUserSeasonLeaderboardRankData::CMsg request,
                                                PlayerRecords player) override;

    bool RegisteredForLeaderboardRankChanges = false, RegisteredForGlobalSeasonLeaderboardChanges = false;
    std::string rank_path_;
    EveryMidnight midnight_;
};

}  // namespace game
