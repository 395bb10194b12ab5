#pragma once
// For what is different the next day: calls shortly after each midnight, in UTC as all days of the game.
//
//   midnight_.Call(this, [this] { Refresh(); });   // until Stop, or the owner is gone; in place of an earlier one
//
// It is a member of its owner.

#include <functional>

#include "online/clock/timer_manager.h"

namespace game {

class EveryMidnight {
public:
    template <class Owner>
    void Call(Owner* owner, std::function<void()> call) {
        Stop();
        const auto at_midnight = [this, owner, call] {
            const std::function<void()> now = call;
            Call(owner, now);  // ends this timer, and what it holds
            now();
        };
        constexpr double kShortly = 1;  // seconds: by then all that ends with the day has ended
        timer_ = TimerManager::AddTimerAtSpecifiedTime(TimerManager::GetDateTimeUTCInDouble(1) + kShortly, owner,
                                                       at_midnight);
    }
    void Stop() { TimerManager::ClearTimer(timer_); }

private:
    TimerManager::TimerHandle timer_;
};

}  // namespace game
