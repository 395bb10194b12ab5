#pragma once
// Calls a function shortly after each midnight in UTC, for what changes with the day. The days of login calendars begin
// at the player's own midnight instead.
//
//   midnight_.Call(this, [this] { Refresh(); });   // until Stop(), or until `this` is destroyed
//
// An EveryMidnight has to be a member of the owner, here `this`. A new Call() replaces the previous one.

#include <functional>

#include "online/clock/timer_manager.h"

namespace game {

class EveryMidnight {
public:
    template <class Owner>
    void Call(Owner* owner, std::function<void()> call) {
        Stop();
        const auto at_midnight = [this, owner, call] {
            const std::function<void()> copy = call;
            Call(owner, copy);  // ends this timer, which owns `call`
            copy();
        };
        constexpr double kSecondsAfterMidnight = 1;  // everything that ends at midnight has ended by then
        timer_ = TimerManager::AddTimerAtSpecifiedTime(TimerManager::GetDateTimeUTCInDouble(1) + kSecondsAfterMidnight,
                                                       owner, at_midnight);
    }
    void Stop() { TimerManager::ClearTimer(timer_); }

private:
    TimerManager::TimerHandle timer_;
};

}  // namespace game
