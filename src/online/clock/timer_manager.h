#pragma once
// The game's clock and its timers. The clock follows the server's, in seconds since year 1. Rules and records must use
// this clock, never the device's.
//
//   if (TimerManager::GetTime() > offer.EndTime) ...
//
//   timer = TimerManager::AddTimer(1, 0, this, &Offer::ShowTimeLeft);   // calls it every second
//   TimerManager::ClearTimer(timer);                                    // ends that; so does destroying the offer
//
// Timers don't run until the server has sent the time for the first time.

#include "engine/base/date.h"
#include "engine/core/event.h"
#include "engine/core/task.h"

namespace game {

class TimerManager {
public:
    // ---- The clock ----

    static double GetTime();           // 0 before the server's first answer
    static double GetNonCheatTime();   // the same, but 0 until IsInitialised()
    static engine::DateTime UtcNow();  // the device's time until the clock runs
    static engine::DateTime Now();     // in the device's time zone

    static double StartOfDay();                      // in UTC, like those below
    static double StartOfWeek();                     // Sunday at midnight
    static engine::DateTime GetDateTimeUTC();        // today at midnight
    static double GetDateTimeUTCInDouble(int days);  // midnight, `days` days after today
    static double GetTimeUTCEpoch();                 // seconds since 1970, by the device's clock

    static bool IsInitialised();
    // Makes the server measure the time again, and fetches it. Wait for the task before you use the new time.
    static engine::TaskHandle ForceUpdateServerTime();

    // ---- Timers ----

    struct Timer;
    class InternalManager;  // does the work: internal_manager.h

    // Empty once the timer has ended.
    class TimerHandle {
    public:
        bool IsValid() const { return bool(timer_); }
        explicit operator bool() const { return IsValid(); }
        int HandleId() const;  // -1 when empty

    private:
        friend class TimerManager;
        engine::Ref<Timer> timer_;
    };

    // Calls a method of the owner, or a function, every `duration` seconds of real time, `numLoops` times; 0: until it
    // is cleared. The timer also ends when the owner is destroyed. If the server corrects the clock, the timer is
    // adjusted and still fires at the same server time, unless `ignoreServerOffsets` is set.
    template <class Owner, class Call>
    static TimerHandle AddTimer(double duration, int numLoops, Owner* owner, Call call,
                                bool ignoreServerOffsets = false) {
        return AddTimer(duration, numLoops, ignoreServerOffsets, CallOf(owner, std::move(call)));
    }
    // Calls once, when the clock reaches `timeStamp`. Returns an empty handle if that time is over.
    template <class Owner, class Call>
    static TimerHandle AddTimerAtSpecifiedTime(double timeStamp, Owner* owner, Call call) {
        return AddTimerAtSpecifiedTime(timeStamp, CallOf(owner, std::move(call)));
    }

    // All of these accept an empty handle. Only timers with a duration can be paused.
    static void ClearTimer(TimerHandle handle);
    static void SetTimerPaused(TimerHandle handle, bool pause);
    static void PauseTimer(TimerHandle handle) { SetTimerPaused(handle, true); }
    static void UnpauseTimer(TimerHandle handle) { SetTimerPaused(handle, false); }
    static bool IsTimerPaused(TimerHandle handle);
    static bool IsTimerActive(TimerHandle handle);
    static double GetTimeRemaining(TimerHandle handle);  // until the next call
    static double GetTimeElapsed(TimerHandle handle);    // since the last call, or since the start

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
