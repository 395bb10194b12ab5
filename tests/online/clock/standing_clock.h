#pragma once
// For tests: sets the clocks of the game and of the device to a fixed time.

#include "online/clock/internal_manager.h"
#include "online/clock/timer_manager.h"

namespace game {

class StandingClock {
public:
    explicit StandingClock(double seconds) { Set(seconds); }
    ~StandingClock() { engine::SetDeviceClock({}); }
    StandingClock(const StandingClock&) = delete;
    StandingClock& operator=(const StandingClock&) = delete;

    void Set(double seconds) {
        engine::SetDeviceClock([=] { return engine::DateTime::FromSeconds(seconds); });
        TimerManager::InternalManager::Instance()->CurrentTime = seconds;
    }
};

}  // namespace game
