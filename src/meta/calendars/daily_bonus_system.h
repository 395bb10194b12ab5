#pragma once
// The daily wheel. The player chooses which tokens are on the wheel, and turns it: once a day for free, and once more
// for an ad. Client and server roll the same prizes from one seed, but only the server decides where the wheel stops.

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
    engine::Ref<DailyBonus> ContentComponent;  // null unless the screen is loaded

    int Seed = 0;  // made from the date
    DailyWheel Wheel;
    size_t Chosen = 0;  // index in Wheel.Tokens
    void Vote(size_t option);

    void Spin();       // uses the free turn of the day
    void WatchFilm();  // shows the ad that pays for a second turn

    // Opens the screen of the wheel, after any change of screens that is still running.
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
    engine::Routine AskForPrize(MDailyBonus::CMsg request);
    engine::Routine ShowTurn(size_t prize);

    bool is_turning_ = false;
    TimerManager::TimerHandle next_day_, clock_;
};

}  // namespace game
