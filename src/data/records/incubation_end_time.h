#pragma once

namespace game {

struct IncubationEndTime {
    int ID = 0;          // of the incubator
    double EndTime = 0;  // game time
};

}  // namespace game
