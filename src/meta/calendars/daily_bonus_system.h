#pragma once
// The wheel of the day. The player says who shall be on it, and turns it: once for nothing, and once more for a film.
// Both sides roll the same wheel from the date; where it stops only the server knows.

#include "content/types/states.h"
#include "core/base/dispatcher.h"
#include "core/base/listeners.h"
#include "data/messages/shop.h"
#include "engine/scene/reference.h"
#include "meta/calendars/daily_wheel.h"
#include "navigation/state_handlers.h"
#include "online/clock/timer_manager.h"
#include "shop/ads.h"

namespace game {

class DailyBonus;

class DailyBonusSystem final
    : public ListenerHandlerSingleton<DailyBonusSystem, IMessageHandler<MDailyBonus, MsgSender::Server>,
                                      IStateHandler<State::DailyLogin>, IStateDataHandler<State::DailyLogin>>,
      public IAdListener {
public:
    engine::Ref<DailyBonus> ContentComponent;  // while it is loaded

    int Seed = 0;  // of the day
    DailyWheel Wheel;
    size_t Chosen = 0;  // of the tokens that are offered
    void Vote(size_t option);

    void Spin();       // turns the wheel, once a day for nothing
    void WatchFilm();  // a film lets the wheel turn once more

    // Everything that opens the wheel asks here.
    engine::Routine OpenDailyBonus();
    void ShowDailyBonus() { Start(OpenDailyBonus()); }

    void OnAdLoaded() override;
    void OnAdFinished(AdFinishedResult result, const std::string& errorMsg) override;

    engine::Routine LoadStateData() override;
    engine::Routine UnloadStateData() override;
    void OnEnterState(State::DailyLogin, State::Type previousState) override;
    void OnExitState(State::DailyLogin, State::Type nextState) override;

    DESCRIBE(DailyBonusSystem, base(engine::Component))

private:
    engine::Routine Handle(MDailyBonus::SMsg reply) override;
    void Prepare();
    void AwaitNextDay();
    void CountDown();
    void Turn();
    engine::Routine ShowTurn(size_t prize);

    bool is_turning_ = false;
    TimerManager::TimerHandle next_day_, clock_;
};

}  // namespace game
