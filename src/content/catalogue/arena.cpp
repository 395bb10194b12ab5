/*
 * Registers the arena's record types, whose members are all defined in the header.
 */
#include "content/catalogue/arena.h"

namespace game {

REGISTER(ContentLeagueData, ContentArenaSeasonData, ContentSeasonLeaderboardData, ContentTrophyRoadData,
         Legacy_ContentTrophyRoadData, ContentFakePlayerPvPData, ContentFakePlayerProfileData,
         ContentLeaderboardPlayerData, ContentContinentsData)

}  // namespace game
