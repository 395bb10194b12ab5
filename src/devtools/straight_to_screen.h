#pragma once
// Lets developers open a screen at any time, without going through others: ./play --screen Shop

#include <optional>

#include "content/types/state_type.h"
#include "engine/base/date.h"

namespace game {

// False for screens that only show what the one before has prepared, such as an egg that hatches.
bool OpensAnytime(State::Type screen);

// Returns a day on which there is something to see on the screen; nullopt if any day will do.
std::optional<engine::DateTime> DayFor(State::Type screen);

}  // namespace game
