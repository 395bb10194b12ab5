#pragma once
// The cloud's nightly work for the arena: it advances the season, and records the player's rank of the day. The cloud
// runs in the game's process, so each update also makes up for the nights on which the game was closed.

#include <memory>
#include <string>

#include "data/records/season_data.h"
#include "engine/base/date.h"
#include "engine/core/task.h"

namespace game::cloud {

// Returns the season that is running at `now`. Before the first season, its SeasonIndex is 0.
std::shared_ptr<const GlobalSeasonLeaderboardData> SeasonAt(engine::DateTime now);

// Updates the record of the season, which all players share, and the record of the player's daily ranks.
engine::Async<void> UpdateSeason(std::string user);
// Like UpdateSeason, but clears the player's daily ranks first.
engine::Async<void> BeginRanks(std::string user);

}  // namespace game::cloud
