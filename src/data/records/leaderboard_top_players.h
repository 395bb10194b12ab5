#pragma once
// The players at the top of the arena's leaderboards.

#include <string>
#include <vector>

#include "data/records/season_data.h"
#include "engine/data/describe.h"

namespace game {

// Leaderboards end after this many players, the one of the player's region after RegionPlayersMaxCount.
inline constexpr size_t GlobalPlayersMaxCount = 100, RegionPlayersMaxCount = 25;

// A player on a leaderboard, as the cloud reports them.
struct LeaderboardRealPlayerInfo {
    std::string Key;  // the player's user id
    std::string Name;
    unsigned CurrentLeaguePID = 0;
    int SeasonTrophies = 0;  // on boards that aren't for a season: all trophies. Boards are sorted by this number
    std::string Avatar, Region;
    DESCRIBE(LeaderboardRealPlayerInfo, fields(Key, Name, CurrentLeaguePID, SeasonTrophies, Avatar, Region))
};

// ---- Stored leaderboards. Not used at present: the cloud computes leaderboards on request ----

struct SeasonTopPlayers {  // by league
    std::vector<LeaderboardRealPlayerInfo> BronzeSeason, SilverSeason, GoldSeason, ChampionSeason;
    DESCRIBE(SeasonTopPlayers, fields(BronzeSeason, SilverSeason, GoldSeason, ChampionSeason))
};

struct RegionTopPlayers {
    std::vector<LeaderboardRealPlayerInfo> Africa, Asia, Europe, NorthAmerica, SouthAmerica, Oceania;
    DESCRIBE(RegionTopPlayers, fields(Africa, Asia, Europe, NorthAmerica, SouthAmerica, Oceania))
};

struct LeaderboardTopPlayers {
    ActiveSeasonData ActiveSeason;
    game::SeasonTopPlayers SeasonTopPlayers;
    std::vector<LeaderboardRealPlayerInfo> GlobalTopPlayers;
    RegionTopPlayers RegionalTopPlayers;
    DESCRIBE(LeaderboardTopPlayers, fields(ActiveSeason, SeasonTopPlayers, GlobalTopPlayers, RegionalTopPlayers))
};

// One leaderboard, and the player's rank on it.
struct TopPlayers {
    std::vector<LeaderboardRealPlayerInfo> TopPlayersList;
    int PlayerRank = 0;
    DESCRIBE(TopPlayers, fields(TopPlayersList, PlayerRank))
};

}  // namespace game
