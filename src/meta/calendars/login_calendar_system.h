#pragma once
// The player's sheets, which have something for every evening: which one he gets, when its next day has come, and what
// happens when he takes what is there. Days are those of his own clock. A sheet waits for as long as he likes, unless
// it is one of those that begin anew.
//
// The screen is login_calendar_ui.h, the way there login_calendar_nav_icon.h.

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
class PlayerCalendarData;

// A day on the screen that can be claimed.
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

    bool IsInitialised = false;  // all that the player's sheets have in them is there
    engine::Event<> FirstCalendarActivated, DayClaimedEvent;

    // ---- What he has ----
    static bool IsUnlocked();
    static bool IsFirstTimeUser();
    static bool IsReturningUser() { return false; }
    std::vector<int> ActiveCalendarPIDs() const;
    bool HasActiveCalendar() const { return IsUnlocked() && !ActiveCalendarPIDs().empty(); }
    std::shared_ptr<const PlayerActiveCalendarData> GetActiveCalendarData(int pid) const;  // null for others

    // ---- The next day ----
    double GetCalendarPreviousClaimTime(int pid) const;
    bool HasRemainingClaims(int pid) const;
    static double ClaimInterval(int pid);
    double TimeSinceClaim(int pid) const;
    double TimeTillNextClaim(int pid) const { return ClaimInterval(pid) - TimeSinceClaim(pid); }
    bool HasPendingClaim(int pid) const;

    // ---- Getting one ----
    void CheckActiveCalendarStatus();  // and whether one begins anew
    void ActivateCalendar(const LoginCalendarMeta& meta);
    // Whether one of its type keeps it away.
    static bool InvalidViaExclusivity(int targetPID, const std::vector<int>& activePIDs, ActivationType type);

    // ---- The screen ----
    int SelectedActiveCalendar = 0;                 // that it shows
    engine::Ref<ILoginClaimableItem> ClaimingItem;  // the day that its button claims
    void ReadyToClaim(ILoginClaimableItem* item);
    void UpdateClaims();  // takes what the next day has

    bool AutoOpen() override;  // presses the icon of the one that AutoOpenStateSystem::CalendarTarget counts

    engine::Routine LoadData();
    engine::Routine UnloadData();

    int StateListenerPriority(State::Map) const override { return 1; }
    int StateListenerPriority(State::Hub) const override { return 1; }
    int StateListenerPriority(State::LoginCalendar) const override { return 1; }
    void OnEnterState(State::Map, State::Type previousState) override { Look(); }
    void OnEnterState(State::Hub, State::Type previousState) override { Look(); }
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
    void Look();
    engine::Routine TellOfFirst();
    void ShowSheet();
    const LoginCalendarMeta* FindNext() const;
    void ResetFirstMissed();
    static void RefreshIcons();

    engine::Ref<LoginCalendarUI> calendarUI;  // while its screen is loaded
    bool claimProcessing = false;             // a claim is on its way, whatever screen he goes to
    bool is_changing_ = false;                // another sheet, or the fresh start of one, is on its way
    EveryMidnight midnight_;
};

}  // namespace game
