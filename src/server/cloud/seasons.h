#pragma once
// What the studio's servers do each night for the arena: the season moves on, and everybody gets his rank of the day.
// They run inside this game, so it happens whenever somebody looks, also after months.

#include <memory>
#include <string>

#include "data/records/season_data.h"
#include "engine/base/date.h"
#include "engine/core/task.h"

namespace game::cloud {

// The one that runs then; number 0 before the first.
std::shared_ptr<const GlobalSeasonLeaderboardData> SeasonAt(engine::DateTime now);

// Brings both records of the season up to date: the one that all share, and the player's ranks.
engine::Async<void> UpdateSeason(std::string user);
// The same, and the player's ranks of the last season are forgotten.
engine::Async<void> BeginRanks(std::string user);

}  // namespace game::cloud
