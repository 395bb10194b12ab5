#pragma once
// What people do in the game beside fighting, evening after evening.

#include <vector>

#include "content/types/state_type.h"
#include "map/hub/building_type.h"

namespace trial {

// Where something can be done, how he gets there from the map or through a door in the town, and what he taps there,
// one after the other; what isn't there is left out. A star stands for any end of a name.
struct Habit {
    game::State::Type screen;
    std::vector<const char*> way;
    game::BuildingType door = game::BuildingType::Invalid;
    std::vector<const char*> taps;
    int every = 1;  // days
    int crowd = 0;  // so many creatures must live with him
};

// The last one comes once more at the end of an evening.
const std::vector<Habit>& Habits();

}  // namespace trial
