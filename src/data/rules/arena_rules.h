#pragma once
// Leagues, seasons and ranks of the arena, as the content defines them.

#include <string>

#include "content/catalogue/arena.h"

namespace game::UtilityMethods {

const ContentLeagueData* GetLeagueData(unsigned leaguePID);  // null when there is none
const ContentLeagueData* GetLeagueAt(int trophies);          // null when there is none
LeagueCategory GetLeagueCategory(unsigned leaguePID);        // Training when there is none

// What a fight does to the player's trophies: half of what is at stake among equals, more against the strong. Who asks
// sees to it that nobody loses his league.
int GetTrophyChange(const ContentLeagueData& league, int trophies, int enemyTrophies, bool won);
// When he has lost it, or left it: 0 or below, and never more than his league lets go.
int GetTrophyLoss(const ContentLeagueData& league, int trophies, int enemyTrophies);

// The leaderboard on which players of a league are ranked. Null or 0, and an error in the log, when there is none.
const ContentSeasonLeaderboardData* GetSeasonalLeaderboardData(unsigned leaguePID);
unsigned GetSeasonalLeaderboardPID(LeagueCategory leagueCategory);
unsigned GetSeasonalLeaderboardPID(unsigned leaguePID);

// Ranks beyond the last ones, and 0 for no rank, get what the last ones get.
RankReward GetRankReward(unsigned seasonLeaderboardPID, int rank);

const ContentArenaSeasonData* GetNewArenaSeason();  // the one that runs, else the first; null without any
bool PlayedArenaTutorial();
bool IsNameTaken(const std::string& name);                 // by another Keeper: the server knows them all
std::string GetContinent(const std::string& countryCode);  // NorthAmerica for an unknown country

}  // namespace game::UtilityMethods
