#pragma once
// The invented members of the two houses, who earn points for their house every day.

#include <memory>

#include "engine/base/date.h"
#include "engine/core/task.h"
#include "engine/data/reader.h"

namespace game::cloud {

// Returns the count in a record, or 0 if it is invalid: a damaged record must not keep players out of the game.
int CountOf(const engine::Json& count);

// Returns the points that the invented members of a house earn from the first of the month to the end of `day`.
int PointsOfOthers(unsigned faction, engine::DateTime day);

// Locks the records of the houses until the result is destroyed. Otherwise points get lost between reading and writing.
engine::Async<std::shared_ptr<void>> LockFactions();

// Adds the points that the invented members have earned since the last update to the records of the houses.
engine::Async<void> UpdateFactions();

}  // namespace game::cloud
