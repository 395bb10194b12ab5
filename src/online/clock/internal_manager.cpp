#include "online/clock/internal_manager.h"

#include "content/config/client_config.h"
#include "content/global.h"
#include "engine/core/clock.h"
#include "online/orvane_accounts.h"

namespace game {

SYSTEM(TimerManager::InternalManager)

using Manager = TimerManager::InternalManager;

engine::Routine Manager::Initialise() {
    WaitingForResponse = true;
    QueryServerTime(false);
    co_await engine::Until([this] { return !WaitingForResponse; });
    LastSystemTime = engine::Clock::WorldNow();
    IsInitialised = true;
}

engine::Routine Manager::ForceUpdateServerTime() {
    WaitingForResponse = true;
    QueryServerTime(true);
    co_await engine::Until([this] { return !WaitingForResponse; });
}

void Manager::QueryServerTime(bool force) {
    TimeSinceLastServerUpdate = 0;
    Dispatcher::Send(
        MTime::CMsg{.UserID = OrvaneAccounts::UserID(), .ForceServerUpdate = force, .ExistingTime = CurrentTime});
}

engine::Routine Manager::Handle(MTime::SMsg reply) {
    const double difference = reply.CurrentTime - CurrentTime;
    if (std::abs(difference) > Global::CConfig->MaxTimeDiscrepency) {
        CurrentTime = reply.CurrentTime;
        for (const auto& timer : Timers)
            if (timer && timer->HasDuration() && !timer->IgnoreServerTimeOffsets) timer->TimeRemaining -= difference;
    }
    WaitingForResponse = false;
    co_return;
}

void Manager::Update() {
    if (!IsInitialised) return;
    const double now = engine::Clock::WorldNow();
    const double elapsed = now - std::exchange(LastSystemTime, now);
    CurrentTime += elapsed;
    TimeSinceLastServerUpdate += elapsed;
    if (TimeSinceLastServerUpdate > Global::CConfig->TimeBetweenServerTimeUpdates) QueryServerTime(false);
    UpdateTimers(elapsed);
}

void Manager::Remove(Timer& timer) {
    timer.Invalidate();
    const size_t place = size_t(timer.Id);  // not that of a timer from before the game started afresh
    if (place < Timers.size() && Timers[place].get() == &timer) Timers[place] = nullptr;
}

// Calls may add and clear timers, so the list is not walked meanwhile. A timer calls at most once in a frame, however
// long that was, and its next period is a whole one.
void Manager::UpdateTimers(double seconds) {
    for (const auto& timer : Timers) {
        if (!timer) continue;
        if (!timer->TimerEvent.HasSubscribers()) {  // who added it is gone
            TimersToRemove.push_back(timer);
        } else if (timer->Paused) {
            continue;
        } else if (!timer->HasDuration()) {
            if (timer->TimeStamp > CurrentTime) continue;
            TimersToFire.push_back(timer);
            TimersToRemove.push_back(timer);
        } else if ((timer->TimeRemaining -= seconds) <= 0) {
            TimersToFire.push_back(timer);
            if (timer->LoopsRemaining > 0 && --timer->LoopsRemaining == 0)
                TimersToRemove.push_back(timer);
            else
                timer->TimeRemaining = timer->Duration;
        }
    }
    for (const auto& timer : TimersToFire) timer->TimerEvent.Raise();
    for (const auto& timer : TimersToRemove) Remove(*timer);
    TimersToFire.clear();
    TimersToRemove.clear();
}

}  // namespace game
