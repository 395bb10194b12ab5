#pragma once
// The other members of the two houses, whom nobody plays: every day they find arguments, too.

#include <memory>

#include "engine/base/date.h"
#include "engine/core/task.h"
#include "engine/data/reader.h"

namespace game::cloud {

// As the record has it. Whatever is no count is none: for the sake of the houses nobody is kept out of his game.
int CountOf(const engine::Json& count);

// What all others of a house have brought it in the month of that day, by its end.
int PointsOfOthers(unsigned faction, engine::DateTime day);

// Whoever reads and then writes them holds this meanwhile, so that nobody's points are lost.
engine::Async<std::shared_ptr<void>> TakeTurn();

// Brings the records of the houses up to date. Theirs and the player's points are added up there.
engine::Async<void> UpdateHouses();

}  // namespace game::cloud
