#pragma once
// Leagues and ranks of the arena, as the content defines them.

#include "content/catalogue/arena.h"

namespace game::UtilityMethods {

const ContentLeagueData* GetLeagueData(unsigned leaguePID);  // null when there is none
LeagueCategory GetLeagueCategory(unsigned leaguePID);        // Training when there is none

// The leaderboard on which players of a league are ranked. 0, and an error in the log, when there is none.
unsigned GetSeasonalLeaderboardPID(LeagueCategory leagueCategory);
unsigned GetSeasonalLeaderboardPID(unsigned leaguePID);

// Ranks beyond the last ones, and 0 for no rank, get what the last ones get.
RankReward GetRankReward(unsigned seasonLeaderboardPID, int rank);

}  // namespace game::UtilityMethods
