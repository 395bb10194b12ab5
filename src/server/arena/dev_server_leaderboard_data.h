#pragma once
// Sends the client the arena's season and the player's daily ranks in it: on request, and then whenever they change in
// the cloud.

#include "data/messages/records.h"
#include "online/clock/every_midnight.h"
#include "server/core/request_handler.h"

namespace game {

class DevServerLeaderboardData final
    : public ServerClass<DevServerLeaderboardData, MGlobalSeasonLeaderboardData, MUserSeasonLeaderboardRankData> {
public:
    static constexpr const char* LeaderboardRankDataPath = "user_season_leaderboard_rank_data/{0}/";
    static constexpr const char* GlobalSeasonLeaderboardDataPath = "leaderboard_top_players/global/ActiveSeason/";

    static void Cleanup();  // stops listening for changes in the cloud

    DESCRIBE(DevServerLeaderboardData)

private:
    // The data in a reply is empty if the cloud doesn't have the requested record.
    Reply<MGlobalSeasonLeaderboardData> Serve(MGlobalSeasonLeaderboardData::CMsg request,
                                              PlayerRecords player) override;
    Reply<MUserSeasonLeaderboardRankData> Serve(MUserSeasonLeaderboardRankData::CMsg request,
                                                PlayerRecords player) override;

    bool RegisteredForLeaderboardRankChanges = false, RegisteredForGlobalSeasonLeaderboardChanges = false;
    std::string rank_path_;
    EveryMidnight midnight_;
};

}  // namespace game
