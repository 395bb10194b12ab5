#pragma once

#include <string>

#include "engine/data/describe.h"

namespace game {

// So many stand on a board at most, and so many on that of the neighbours.
inline constexpr size_t GlobalPlayersMaxCount = 100, RegionPlayersMaxCount = 25;

// Somebody on a board of the arena, as the cloud tells it.
struct LeaderboardRealPlayerInfo {
    std::string Key;  // his user id
    std::string Name;
    unsigned CurrentLeaguePID = 0;
    int SeasonTrophies = 0;  // by which the board is sorted
    std::string Avatar, Region;
    DESCRIBE(LeaderboardRealPlayerInfo, fields(Key, Name, CurrentLeaguePID, SeasonTrophies, Avatar, Region))
};

}  // namespace game
