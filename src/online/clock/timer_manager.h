#pragma once
// The clock of the game, and its timers. Times are seconds since year 1, in step with the server; rules and records
// read this clock, never the device's.
//
//   if (TimerManager::GetTime() > offer.EndTime) ...
//
//   timer = TimerManager::AddTimer(1, 0, this, &Offer::ShowTimeLeft);   // every second, until
//   TimerManager::ClearTimer(timer);                                    // this, or until the offer is gone
//
// Nothing runs before the server has told the time for the first time.

#include "engine/base/date.h"
#include "engine/core/event.h"
#include "engine/core/task.h"

namespace game {

class TimerManager {
public:
    // ---- The clock ----

    static double GetTime();           // 0 before the server's first answer
    static double GetNonCheatTime();   // the same time without cheats; 0 until the game has begun to count
    static engine::DateTime UtcNow();  // by the device until then
    static engine::DateTime Now();     // in the device's time zone

    static double StartOfDay();                      // in UTC, as all of these
    static double StartOfWeek();                     // Sunday
    static engine::DateTime GetDateTimeUTC();        // today at midnight
    static double GetDateTimeUTCInDouble(int days);  // that many days from today, at midnight
    static double GetTimeUTCEpoch();                 // since 1970, by the device

    static bool IsInitialised();
    // Asks the server for the exact time. Wait for the task before something that depends on it.
    static engine::TaskHandle ForceUpdateServerTime();

    // ---- Timers ----

    struct Timer;
    class InternalManager;  // does the work: internal_manager.h

    // Empty when the timer has ended.
    class TimerHandle {
    public:
        bool IsValid() const { return bool(timer_); }
        explicit operator bool() const { return IsValid(); }
        int HandleId() const;  // -1 when empty

    private:
        friend class TimerManager;
        engine::Ref<Timer> timer_;
    };

    // Calls after each `duration` seconds, `numLoops` times; 0: until it is cleared. The call is a method of the owner,
    // or a function, and ends with the owner. Real seconds count. When the clock is corrected, the timer moves along,
    // so that it is still due at the same time of the server, unless it ignores that.
    template <class Owner, class Call>
    static TimerHandle AddTimer(double duration, int numLoops, Owner* owner, Call call,
                                bool ignoreServerOffsets = false) {
        return AddTimer(duration, numLoops, ignoreServerOffsets, CallOf(owner, std::move(call)));
    }
    // Calls once, when the clock reaches the time. Empty when that is past.
    template <class Owner, class Call>
    static TimerHandle AddTimerAtSpecifiedTime(double timeStamp, Owner* owner, Call call) {
        return AddTimerAtSpecifiedTime(timeStamp, CallOf(owner, std::move(call)));
    }

    // All are harmless with an empty handle. Only timers with a duration can pause.
    static void ClearTimer(TimerHandle handle);
    static void SetTimerPaused(TimerHandle handle, bool pause);
    static void PauseTimer(TimerHandle handle) { SetTimerPaused(handle, true); }
    static void UnpauseTimer(TimerHandle handle) { SetTimerPaused(handle, false); }
    static bool IsTimerPaused(TimerHandle handle);
    static bool IsTimerActive(TimerHandle handle);
    static double GetTimeRemaining(TimerHandle handle);  // until the next call
    static double GetTimeElapsed(TimerHandle handle);    // since the last one

private:
    template <class Owner, class Call>
    static engine::Event<> CallOf(Owner* owner, Call call) {
        engine::Event<> event;
        event.Add(owner, std::move(call));
        return event;
    }
    static TimerHandle AddTimer(double duration, int numLoops, bool ignoreServerOffsets, engine::Event<> call);
    static TimerHandle AddTimerAtSpecifiedTime(double timeStamp, engine::Event<> call);
    static TimerHandle Enter(std::shared_ptr<Timer> timer);
};

}  // namespace game
