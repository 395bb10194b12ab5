#pragma once
// Advances the clock and calls the timers, once a frame. Only for the game's loader: other code uses TimerManager.

#include "core/base/dispatcher.h"
#include "core/base/listeners.h"
#include "core/messages/session.h"
#include "online/clock/timer_manager.h"

namespace game {

struct TimerManager::Timer final : engine::RefTarget {
    int Id = 0;
    engine::Event<> TimerEvent;

    double Duration = 0, TimeRemaining = 0;  // seconds, of one period
    int LoopsRemaining = 1;                  // 0: no limit
    bool Paused = false;
    bool IgnoreServerTimeOffsets = false;

    double TimeStamp = 0;  // when it is due, for a timer without a duration
    double TimeStarted = 0;

    bool HasDuration() const { return TimeStamp <= 0; }
    void Invalidate() { EndLife(); }  // empties all handles of this timer
};

class TimerManager::InternalManager final
    : public ListenerHandlerSingleton<InternalManager, IMessageHandler<MTime, MsgSender::Server>> {
public:
    double CurrentTime = 0;
    bool IsInitialised = false;
    std::vector<std::shared_ptr<Timer>> Timers;  // by id. Null: the id is free

    // Asks the server for the time. The clock runs from its reply on.
    engine::Routine Initialise();
    engine::Routine ForceUpdateServerTime();
    void Remove(Timer& timer);

    DESCRIBE(TimerManager::InternalManager)

private:
    void Update() override;
    void UpdateTimers(double seconds);
    void QueryServerTime(bool force);
    engine::Routine Handle(MTime::SMsg reply) override;

    double LastSystemTime = 0;  // WorldNow() in the previous frame
    double TimeSinceLastServerUpdate = 0;
    bool WaitingForResponse = false;
    std::vector<std::shared_ptr<Timer>> TimersToFire, TimersToRemove;  // of this frame; members, to reuse their memory
};

}  // namespace game
