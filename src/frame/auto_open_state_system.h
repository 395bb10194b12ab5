#pragma once
// Opens screens automatically while the player is on the map or in the hub: a reward for coming back, a calendar with a
// day to claim, news, an offer. They open one after the other, when the game is idle. Scripted flows wait until the
// queue is empty: see action_wait_system.h.
//
// The checks decide whether a screen is due, mostly by asking its system. Screens open in the order in which they were
// added to the queue.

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
    // Clears the queue, and checks which screens are due at the start of the game. If the game stays open, some of
    // these checks run again on later days.
    void Initialise();

    void Add(IAutoOpenScreen* state);  // no-op if it is already in the queue
    void Remove(IAutoOpenScreen* state);
    // Removes a screen that is done; auto_open_screen.h says which systems must call this. With `continueList`, the
    // next screen then gets its turn. No-op if the screen isn't in the queue.
    void FinishCurrentOpenedScreen(IAutoOpenScreen* state, bool continueList);

    bool IsAnyStateToAutoOpen() const;
    bool IsCheckingForAutoOpenStates = false;
    int CalendarTarget = 0;  // index of the calendar's icon; only valid if a login calendar is due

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
    // Returns whether the player is on the map or in the hub, has no pop-up or letters open, and isn't doing anything.
    bool IsLeftAlone();

    // ---- Checks: each waits for the data that it needs, and then adds its screen to the queue if it is due ----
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
    bool WaitForRunning = false;                                  // a task is waiting to open the first one

    // The date in UTC, and the date in the player's time zone, which the login calendars use.
    using Day = std::pair<engine::DateTime, engine::DateTime>;
    static Day Today();
    Day checked_day_;        // the last day on which the daily checks have run
    double idle_since_ = 0;  // real time
    engine::Vec2 pointer_;
};

}  // namespace game
