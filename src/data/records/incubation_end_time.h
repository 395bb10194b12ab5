#pragma once

namespace game {

struct IncubationEndTime {
    int ID = 0;          // of the incubator
    double EndTime = 0;  // server time
};

}  // namespace game
