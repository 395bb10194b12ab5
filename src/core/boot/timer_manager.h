#pragma once
// The clock of the game: seconds since year 1, in step with the server. Rules and records read this one, never the
// device's.

#include "engine/base/date.h"
#include "engine/base/not_built.h"

namespace game {

class TimerManager {
public:
    static double GetTime() {
        NOT_BUILT("the clock runs with the device's");
        return engine::UtcNow().TotalSeconds();
    }
};

}  // namespace game
