#pragma once
// Who leads the boards of the arena.

#include <string>
#include <vector>

#include "data/records/season_data.h"
#include "engine/data/describe.h"

namespace game {

// So many stand on a board at most, and so many on that of the neighbours.
inline constexpr size_t GlobalPlayersMaxCount = 100, RegionPlayersMaxCount = 25;

// Somebody on a board, as the cloud tells it.
struct LeaderboardRealPlayerInfo {
    std::string Key;  // the player's user id
    std::string Name;
    unsigned CurrentLeaguePID = 0;
    int SeasonTrophies = 0;  // by which the board is sorted
    std::string Avatar, Region;
    DESCRIBE(LeaderboardRealPlayerInfo, fields(Key, Name, CurrentLeaguePID, SeasonTrophies, Avatar, Region))
};

// ---- How the cloud's store lays all boards out. This game's cloud makes a list when somebody asks for it, and keeps
// only the season there ----

struct SeasonTopPlayers {  // by the league that somebody is in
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

// One of them, as somebody sees it.
struct TopPlayers {
    std::vector<LeaderboardRealPlayerInfo> TopPlayersList;
    int PlayerRank = 0;
    DESCRIBE(TopPlayers, fields(TopPlayersList, PlayerRank))
};

}  // namespace game
