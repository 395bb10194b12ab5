#pragma once
// The season of the arena, and the player's ranks in it.

#include "data/messages/records.h"
#include "engine/base/not_built.h"
#include "server/core/request_handler.h"

namespace game {

class DevServerLeaderboardData final
    : public ServerClass<DevServerLeaderboardData, MGlobalSeasonLeaderboardData, MUserSeasonLeaderboardRankData> {
public:
    static void Cleanup() {}  // ends the watch for news

    DESCRIBE(DevServerLeaderboardData)

private:
    // No text: there is no season.
    Reply<MGlobalSeasonLeaderboardData> Serve(MGlobalSeasonLeaderboardData::CMsg, PlayerRecords) override {
        NOT_BUILT("seasons of the arena");
        co_return MGlobalSeasonLeaderboardData::SMsg();
    }
    Reply<MUserSeasonLeaderboardRankData> Serve(MUserSeasonLeaderboardRankData::CMsg, PlayerRecords) override {
        co_return MUserSeasonLeaderboardRankData::SMsg();
    }
};

}  // namespace game
