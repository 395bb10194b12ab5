#pragma once
// Leagues, seasons and ranks of the arena, as the content defines them.

#include <string>

#include "content/catalogue/arena.h"

namespace game::UtilityMethods {

const ContentLeagueData* GetLeagueData(unsigned leaguePID);  // null when there is none
const ContentLeagueData* GetLeagueAt(int trophies);          // null when there is none
LeagueCategory GetLeagueCategory(unsigned leaguePID);        // Training when there is none

// Returns how a fight changes the player's trophies. The more trophies the opponent has, the more the player wins or
// loses. The caller must make sure that the player doesn't drop out of their league.
int GetTrophyChange(const ContentLeagueData& league, int trophies, int enemyTrophies, bool won);
// Returns the change after a lost or abandoned fight: 0 or below. It never takes the player out of their league.
int GetTrophyLoss(const ContentLeagueData& league, int trophies, int enemyTrophies);

// The leaderboard on which players of a league are ranked. Null or 0 if there is none, which also logs an error.
const ContentSeasonLeaderboardData* GetSeasonalLeaderboardData(unsigned leaguePID);
unsigned GetSeasonalLeaderboardPID(LeagueCategory leagueCategory);
unsigned GetSeasonalLeaderboardPID(unsigned leaguePID);

// Each range of ranks has a reward. Ranks beyond the last range, and 0 for no rank, get that of the last range.
RankReward GetRankReward(unsigned seasonLeaderboardPID, int rank);

const ContentArenaSeasonData* GetNewArenaSeason();  // the current one, else the first; null if there are none
bool PlayedArenaTutorial();
bool IsNameTaken(const std::string& name);                 // by another player; defined in src/server/cloud/rivals.cpp
std::string GetContinent(const std::string& countryCode);  // NorthAmerica for an unknown country

}  // namespace game::UtilityMethods
