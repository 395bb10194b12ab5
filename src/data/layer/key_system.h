#pragma once
// The player's keys recharge with time. The server counts them; this system knows when the next key is due, and
// requests it then. A booster shortens the wait.

#include "core/base/dispatcher.h"
#include "core/base/listeners.h"
#include "data/messages/rewards.h"
#include "online/clock/timer_manager.h"

namespace game {

class KeySystem final : public ListenerHandlerSingleton<KeySystem, IMessageHandler<MKeyRecharge, MsgSender::Server>,
                                                        IMessageHandler<MKeyRefill2xBooster, MsgSender::Server>,
                                                        IMessageHandler<MKeyRefreshReset, MsgSender::Server>> {
public:
    engine::Routine Initialise();  // call this as soon as the player's keys are known
    bool IsInitialised = false;

    // In seconds.
    double GetKeyRechargeTimeRemaining() const { return TimerManager::GetTimeRemaining(KeyRechargeTimerHandle); }
    double GetTimeUntilKeysFull() const;  // 0 if they are full

    void Update() override;

    DESCRIBE(KeySystem)

private:
    engine::Routine Handle(MKeyRecharge::SMsg reply) override;
    engine::Routine Handle(MKeyRefill2xBooster::SMsg reply) override;
    engine::Routine Handle(MKeyRefreshReset::SMsg push) override;

    int KeyRechargeRate() const;  // seconds between two recharges
    void StartCountdown();
    void RechargeKeys();

    TimerManager::TimerHandle KeyRechargeTimerHandle;
    bool is_boosted_ = false;  // whether the booster was active at the last check
};

}  // namespace game
