/*
 * Answers questions about the clock and creates timers, while InternalManager holds the state,
 * counts down and fires. The calendar functions all build on UtcNow(), so they switch from the
 * device's time to the server's together. A new timer is filled in by one of the two private
 * overloads and then stored by Enter(). The manager's list owns it; a handle only refers to it.
 */
#include "online/clock/timer_manager.h"

#include <algorithm>
#include <stdexcept>

#include "online/clock/internal_manager.h"

namespace game {

using engine::DateTime;

// ---- The clock ----

double TimerManager::GetTime() {
    return InternalManager::IsNull() ? 0 : InternalManager::Instance()->CurrentTime;
}

double TimerManager::GetNonCheatTime() {
    return InternalManager::IsNull() || !InternalManager::Instance()->IsInitialised ? 0 : GetTime();
}

// Zero means that the clock isn't running yet.
DateTime TimerManager::UtcNow() {
    const double time = GetNonCheatTime();
    return time > 0 ? DateTime::FromSeconds(time) : engine::UtcNow();
}

DateTime TimerManager::Now() {
    return engine::ToLocal(UtcNow());
}

double TimerManager::StartOfDay() {
    return GetDateTimeUTC().TotalSeconds();
}

// Sunday counts as 0, so on a Wednesday this goes back 3 days, and on a Sunday it stays at today's
// midnight.
double TimerManager::StartOfWeek() {
    return GetDateTimeUTCInDouble(-int(UtcNow().DayOfWeek()));
}

DateTime TimerManager::GetDateTimeUTC() {
    return UtcNow().Date();
}

double TimerManager::GetDateTimeUTCInDouble(int days) {
    return GetDateTimeUTC().AddDays(days).TotalSeconds();
}

double TimerManager::GetTimeUTCEpoch() {
    return (engine::UtcNow() - engine::kUnixEpoch).TotalSeconds();
}

bool TimerManager::IsInitialised() {
    const InternalManager* manager = InternalManager::Instance();
    return manager && manager->IsInitialised;
}

engine::TaskHandle TimerManager::ForceUpdateServerTime() {
    InternalManager* manager = InternalManager::Instance();
    return manager ? manager->Start(manager->ForceUpdateServerTime()) : engine::TaskHandle();
}

// ---- Timers ----

int TimerManager::TimerHandle::HandleId() const {
    return timer_ ? timer_->Id : -1;
}

TimerManager::TimerHandle TimerManager::AddTimer(double duration, int numLoops, bool ignoreServerOffsets,
                                                 engine::Event<> call) {
    // A duration of 0 is allowed: such a timer is due in each frame.
    if (duration < 0 || numLoops < 0) throw std::invalid_argument("Invalid argument passed to TimerManager.AddTimer");
    auto timer = std::make_shared<Timer>();
    timer->TimerEvent = std::move(call);
    timer->Duration = timer->TimeRemaining = duration;
    timer->LoopsRemaining = numLoops;
    timer->IgnoreServerTimeOffsets = ignoreServerOffsets;
    return Enter(std::move(timer));
}

TimerManager::TimerHandle TimerManager::AddTimerAtSpecifiedTime(double timeStamp, engine::Event<> call) {
    // A time equal to now is still accepted and fires at the next update. Before the first answer
    // GetTime() is 0, so a time already over passes too, and fires once the clock runs.
    if (timeStamp < GetTime()) return {};
    auto timer = std::make_shared<Timer>();
    timer->TimerEvent = std::move(call);
    timer->TimeStamp = timeStamp;
    timer->TimeStarted = GetTime();
    return Enter(std::move(timer));
}

TimerManager::TimerHandle TimerManager::Enter(std::shared_ptr<Timer> timer) {
    if (InternalManager::IsNull()) return {};
    auto& timers = InternalManager::Instance()->Timers;
    // Reuses the first free id: with 0 and 2 taken, the new timer gets 1. With no gap, the id is
    // the list's size, which is where push_back puts it.
    const auto free = std::ranges::find(timers, nullptr);
    timer->Id = int(free - timers.begin());
    TimerHandle handle;
    // Has to come before the moves below, which leave `timer` null.
    handle.timer_ = timer.get();
    if (free == timers.end())
        timers.push_back(std::move(timer));
    else
        *free = std::move(timer);
    return handle;
}

void TimerManager::ClearTimer(TimerHandle handle) {
    // Removing a timer empties all copies of its handle, not just this one.
    if (handle && !InternalManager::IsNull()) InternalManager::Instance()->Remove(*handle.timer_);
}

void TimerManager::SetTimerPaused(TimerHandle handle, bool pause) {
    if (handle && handle.timer_->HasDuration()) handle.timer_->Paused = pause;
}

bool TimerManager::IsTimerPaused(TimerHandle handle) {
    return handle && handle.timer_->Paused;
}

bool TimerManager::IsTimerActive(TimerHandle handle) {
    return handle && !handle.timer_->Paused;
}

double TimerManager::GetTimeRemaining(TimerHandle handle) {
    if (!handle) return 0;
    return handle.timer_->HasDuration() ? handle.timer_->TimeRemaining : handle.timer_->TimeStamp - GetTime();
}

double TimerManager::GetTimeElapsed(TimerHandle handle) {
    if (!handle) return 0;
    // With a duration of 10 and 4 seconds remaining, 6 have elapsed.
    return handle.timer_->HasDuration() ? handle.timer_->Duration - handle.timer_->TimeRemaining
                                        : GetTime() - handle.timer_->TimeStarted;
}

}  // namespace game
