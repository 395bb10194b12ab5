#pragma once
// The clock of the game: seconds since year 1, in step with the server. Rules and records read this one, never the
// device's.

#include <functional>

#include "engine/base/date.h"
#include "engine/base/not_built.h"

namespace game {

class TimerManager {
public:
    static double GetTime() {
        NOT_BUILT("the clock runs with the device's");
        return engine::UtcNow().TotalSeconds();
    }
    static engine::DateTime Now() { return engine::ToLocal(engine::DateTime::FromSeconds(GetTime())); }

    struct Handle {};
    static Handle AddTimer(double, int, std::function<void()>, bool) {
        NOT_BUILT("timers");
        return {};
    }
    static Handle AddTimerAtSpecifiedTime(double, std::function<void()>) { return {}; }
    static void ClearTimer(Handle) {}
};

}  // namespace game
