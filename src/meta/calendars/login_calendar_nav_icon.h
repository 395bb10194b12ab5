#pragma once
// The way to the player's sheets, on the map and in the town: an icon for each, with what its next day has.

#include "core/base/listeners.h"
#include "engine/ui/image.h"
#include "meta/calendars/login_calendar_day.h"
#include "navigation/state_handlers.h"

namespace game {

class LoginCalendarNavIcon final : public engine::Component {
public:
    int CalendarPID = -1;

    void UpdateNavIcon(int calendarPID);
    void CheckHighlightCallback();  // and again when the next day comes
    void OnIconPressed();
    void CleanUp() { TimerManager::ClearTimer(timerHandle); }

    DESCRIBE(LoginCalendarNavIcon, base(Component),
             fields(icon, cardRoot, resettingIconRoot, Highlight, calendarCountdown), method(OnIconPressed))

private:
    void Populate(const LoginCalendarDay& day);

    engine::Ref<engine::Image> icon;
    engine::Ref<engine::Object> cardRoot, resettingIconRoot;  // the chest of a day with several things; a sheet's sign
    engine::Ref<engine::Object> Highlight;                    // while something can be taken
    engine::Ref<LoginCalendarCountdown> calendarCountdown;
    TimerManager::TimerHandle timerHandle;
    int cache = -1;  // the day that it shows
};

class LoginCalendarNavIconArray final
    : public ListenerHandlerSingleton<LoginCalendarNavIconArray, IStateHandler<State::Hub>, IStateHandler<State::Map>> {
public:
    void UpdateNavIcons();
    void RecheckCalendarStatus();
    engine::Routine Setup();                      // once the sheets are loaded
    LoginCalendarNavIcon* GetNavIcon(int index);  // null for none

    int StateListenerPriority(State::Hub) const override { return 0; }  // after the system has looked
    int StateListenerPriority(State::Map) const override { return 0; }
    void OnEnterState(State::Hub, State::Type previousState) override { Appear(); }
    void OnEnterState(State::Map, State::Type previousState) override { Appear(); }
    void OnExitState(State::Hub, State::Type nextState) override { Vanish(); }
    void OnExitState(State::Map, State::Type nextState) override { Vanish(); }

    DESCRIBE(LoginCalendarNavIconArray, base(Component), fields(Template, Icons))

private:
    void Appear();
    void Vanish();

    engine::Ref<engine::Object> Template;  // of an icon
    engine::Ref<engine::Object> Icons;     // where they stand
    std::vector<engine::Ref<LoginCalendarNavIcon>> navIcons;
};

}  // namespace game
