#pragma once

namespace game {

// When the egg in an incubator is ready.
struct IncubationEndTime {
    int ID = 0;          // of the incubator
    double EndTime = 0;  // game time
};

}  // namespace game
