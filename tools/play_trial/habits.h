#pragma once
// What players do in the game besides fighting, evening after evening.

#include <vector>

#include "content/types/state_type.h"
#include "map/hub/building_type.h"

namespace trial {

// A screen where something can be done, the way there from the map or through a door in the town, and the names of the
// buttons that are tapped there, one after the other. Missing buttons are skipped. A star stands for any end of a name;
// names with a slash are the end of a path.
struct Habit {
    game::State::Type screen;
    std::vector<const char*> way;
    game::BuildingType door = game::BuildingType::Invalid;
    std::vector<const char*> taps;
    int every = 1;  // days
    int crowd = 0;  // the player must own at least this many creatures
};

// The last habit is repeated at the end of an evening.
const std::vector<Habit>& Habits();

}  // namespace trial
