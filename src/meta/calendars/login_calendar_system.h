#pragma once
// The player's login calendars: which ones they get, when the next day can be claimed, and what happens then. A new day
// begins at midnight in the player's local time. Missed days aren't lost, except in calendars that reset.
//
// The screen is in login_calendar_ui.h, the icons that open it are in login_calendar_nav_icon.h.

#include "content/types/states.h"
#include "core/base/dispatcher.h"
#include "core/base/listeners.h"
#include "data/messages/events.h"
#include "engine/core/event.h"
#include "frame/auto_open_screen.h"
#include "meta/calendars/login_calendar_data_table.h"
#include "navigation/state_handlers.h"
#include "online/clock/every_midnight.h"

namespace game {

class LoginCalendarUI;

// A day on the screen. A tap claims its reward, or explains the day if it isn't due.
class ILoginClaimableItem {
public:
    virtual ~ILoginClaimableItem() = default;
    virtual void ShowTooltipOrClaim() = 0;
};

class LoginCalendarSystem final
    : public ListenerHandlerSingleton<LoginCalendarSystem, IMessageHandler<MActivateCalendar, MsgSender::Server>,
                                      IMessageHandler<MClaimCalendarDay, MsgSender::Server>,
                                      IMessageHandler<MResetCalendar, MsgSender::Server>, IStateHandler<State::Map>,
                                      IStateHandler<State::Hub>, IStateHandler<State::LoginCalendar>,
                                      IStateDataHandler<State::LoginCalendar>, IMajorStateTransitionHandler<State::Map>,
                                      IMajorStateTransitionHandler<State::Hub>>,
      public IAutoOpenScreen {
public:
    using ActivationType = LoginCalendarConstants::ActivationType;

    bool IsInitialised = false;  // the days of the player's calendars are loaded
    engine::Event<> FirstCalendarActivated, DayClaimedEvent;

    // ---- The player's calendars ----
    static bool IsUnlocked();
    static bool IsFirstTimeUser();
    static bool IsReturningUser() { return false; }
    std::vector<int> ActiveCalendarPIDs() const;
    bool HasActiveCalendar() const { return IsUnlocked() && !ActiveCalendarPIDs().empty(); }
    std::shared_ptr<const PlayerActiveCalendarData> GetActiveCalendarData(int pid) const;  // null if inactive

    // ---- The next day ----
    double GetCalendarPreviousClaimTime(int pid) const;
    bool HasRemainingClaims(int pid) const;
    static double ClaimInterval(int pid);
    double TimeSinceClaim(int pid) const;
    double TimeTillNextClaim(int pid) const { return ClaimInterval(pid) - TimeSinceClaim(pid); }
    bool HasPendingClaim(int pid) const;

    // ---- Activating and resetting ----
    void CheckActiveCalendarStatus();  // activates new calendars, and restarts resetting ones after a missed day
    void ActivateCalendar(const LoginCalendarMeta& meta);
    // Returns whether an active calendar of the same type excludes the target.
    static bool InvalidViaExclusivity(int targetPID, const std::vector<int>& activePIDs, ActivationType type);

    // ---- The screen ----
    int SelectedActiveCalendar = 0;                 // id of the calendar that the screen shows; 0: none
    engine::Ref<ILoginClaimableItem> ClaimingItem;  // the day that the screen's button claims
    void ReadyToClaim(ILoginClaimableItem* item);
    void UpdateClaims();  // claims the next day of the selected calendar, if it is due

    bool AutoOpen() override;  // presses the icon with the index AutoOpenStateSystem::CalendarTarget

    engine::Routine LoadData();
    engine::Routine UnloadData();

    int StateListenerPriority(State::Map) const override { return 1; }
    int StateListenerPriority(State::Hub) const override { return 1; }
    int StateListenerPriority(State::LoginCalendar) const override { return 1; }
    void OnEnterState(State::Map, State::Type previousState) override { CheckCalendars(); }
    void OnEnterState(State::Hub, State::Type previousState) override { CheckCalendars(); }
    void OnEnterState(State::LoginCalendar, State::Type previousState) override;
    void OnExitState(State::LoginCalendar, State::Type nextState) override;
    using IStateHandler<State::Map>::OnExitState;
    using IStateHandler<State::Hub>::OnExitState;
    engine::Routine LoadStateData() override;
    engine::Routine UnloadStateData() override;
    engine::Routine PostLoadMajorStateData() override;
    engine::Routine PostUnloadMajorStateData() override;

    DESCRIBE(LoginCalendarSystem, base(engine::Component))

private:
    engine::Routine Handle(MActivateCalendar::SMsg reply) override;
    engine::Routine Handle(MClaimCalendarDay::SMsg reply) override;
    engine::Routine Handle(MResetCalendar::SMsg reply) override;
    void CheckCalendars();
    engine::Routine AnnounceFirstCalendar();
    void ShowSheet();
    const LoginCalendarMeta* FindNext() const;
    void ResetFirstMissed();
    static void RefreshIcons();

    engine::Ref<LoginCalendarUI> calendarUI;  // null unless its screen is loaded
    bool claimProcessing = false;             // a claim is pending, even if the screen was left
    bool is_changing_ = false;                // a request to activate or reset a calendar is pending
    EveryMidnight midnight_;
};

}  // namespace game
