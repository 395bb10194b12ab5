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
    const size_t place = size_t(timer.Id);  // if the timer was removed before, another one may have its id
    if (place < Timers.size() && Timers[place].get() == &timer) Timers[place] = nullptr;
}

// Collects the due timers before it calls them, because these calls can add and clear timers. A timer fires at most
// once a frame, however long the frame was, and its next period is always a full one.
void Manager::UpdateTimers(double seconds) {
    for (const auto& timer : Timers) {
        if (!timer) continue;
        if (!timer->TimerEvent.HasSubscribers()) {  // its owner has been destroyed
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
