#pragma once
// The screens that open by themselves when the player comes to the map or the hub: a reward for coming back, a
// calendar with a day to claim, news, an offer. They open one at a time, each after the one before has closed, and only
// while nothing else goes on. Scripted flows wait until the queue is empty: see action_wait_system.h.
//
// Whether a screen is due is the business of its system. Who takes part, and in which order, stands in the .cpp file.

#include <utility>
#include <vector>

#include "content/types/states.h"
#include "core/base/listeners.h"
#include "engine/base/date.h"
#include "engine/base/math.h"
#include "frame/auto_open_screen.h"
#include "navigation/state_handlers.h"

namespace game {

class AutoOpenStateSystem final
    : public ListenerHandlerSingleton<AutoOpenStateSystem, IStateHandler<State::Map>, IStateHandler<State::Hub>,
                                      IStateHandler<State::LoginCalendar>, IStateHandler<State::FullScreenPopup>> {
public:
    // Begins with an empty queue, and looks once for what is due since the last time the game ran. Later it does so each
    // day: the game can be left open.
    void Initialise();

    void Add(IAutoOpenScreen* state);  // once: it keeps its first place
    void Remove(IAutoOpenScreen* state);
    // For the owner of a screen that has closed. Continuing looks for what is due now, and opens the next one.
    void FinishCurrentOpenedScreen(IAutoOpenScreen* state, bool continueList);

    bool IsAnyStateToAutoOpen() const;
    bool IsCheckingForAutoOpenStates = false;
    int CalendarTarget = 0;  // which of the player's calendars has a day to claim

    int StateListenerPriority(State::Map) const override { return 5; }
    int StateListenerPriority(State::Hub) const override { return 5; }
    int StateListenerPriority(State::LoginCalendar) const override { return 5; }
    int StateListenerPriority(State::FullScreenPopup) const override { return 5; }
    void OnEnterState(State::Map, State::Type previousState) override { Start(OpenState()); }
    void OnEnterState(State::Hub, State::Type previousState) override { Start(OpenState()); }
    void OnExitState(State::LoginCalendar, State::Type nextState) override;
    void OnExitState(State::FullScreenPopup, State::Type nextState) override;
    using IStateHandler<State::Map>::OnExitState;
    using IStateHandler<State::Hub>::OnExitState;
    using IStateHandler<State::LoginCalendar>::OnEnterState;
    using IStateHandler<State::FullScreenPopup>::OnEnterState;

    DESCRIBE(AutoOpenStateSystem)

private:
    void OnAwake() override;
    void Update() override;

    using Check = engine::Routine (AutoOpenStateSystem::*)();
    engine::Routine OnInitRegister();
    engine::Routine BeginDay();
    engine::Routine OpenState();
    engine::Routine RunChecks(std::vector<Check> checks);
    void OpenFirst();
    bool IsLeftAlone();  // on the map or the hub, since the last frame

    // ---- The checks: each waits for the data that it needs, then decides once ----
    engine::Routine RegisterWelcomeBack();
    engine::Routine RegisterUpgradeMessages();
    engine::Routine RegisterDailyLogin();
    engine::Routine RegisterLandingAnnouncement();
    engine::Routine RegisterFactionSeasonReward();
    engine::Routine RegisterPAUConversionOffer();
    engine::Routine RegisterLastChanceBundle();
    engine::Routine RegisterPersonalisedBundle();
    engine::Routine RegisterFullScreenPopup();
    engine::Routine RegisterAutoOpenTutorials();

    bool FindCalendarToClaim();
    void HandleLandingHide();

    std::vector<engine::Ref<IAutoOpenScreen>> AutoOpenStateList;  // the first one is open, or opens next
    bool WaitForRunning = false;                                  // the first one will open, but hasn't yet

    // By the game's clock, and by the player's own: calendars go by that.
    using Day = std::pair<engine::DateTime, engine::DateTime>;
    static Day Today();
    Day looked_on_;
    double alone_since_ = 0;
    engine::Vec2 pointer_;
};

}  // namespace game
