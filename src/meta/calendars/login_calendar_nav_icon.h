#pragma once
// Icons on the map and in the town, which open the player's login calendars. Each shows the reward of its next day,
// except for calendars that reset.

#include "core/base/listeners.h"
#include "engine/ui/image.h"
#include "meta/calendars/login_calendar_day.h"
#include "navigation/state_handlers.h"

namespace game {

class LoginCalendarNavIcon final : public engine::Component {
public:
    int CalendarPID = -1;

    void UpdateNavIcon(int calendarPID);
    void CheckHighlightCallback();  // updates the highlight now, and when the next day can be claimed
    void OnIconPressed();
    void CleanUp() { TimerManager::ClearTimer(timerHandle); }

    DESCRIBE(LoginCalendarNavIcon, base(Component),
             fields(icon, cardRoot, resettingIconRoot, Highlight, calendarCountdown), method(OnIconPressed))

private:
    void Populate(const LoginCalendarDay& day);

    engine::Ref<engine::Image> icon;
    engine::Ref<engine::Object> cardRoot, resettingIconRoot;  // for several rewards, and for resetting calendars
    engine::Ref<engine::Object> Highlight;                    // shown while a day can be claimed
    engine::Ref<LoginCalendarCountdown> calendarCountdown;
    TimerManager::TimerHandle timerHandle;
    int cache = -1;  // id of the day whose reward is shown
};

class LoginCalendarNavIconArray final
    : public ListenerHandlerSingleton<LoginCalendarNavIconArray, IStateHandler<State::Hub>, IStateHandler<State::Map>> {
public:
    void UpdateNavIcons();
    void RecheckCalendarStatus();
    engine::Routine Setup();                      // waits for the calendars, then shows their icons
    LoginCalendarNavIcon* GetNavIcon(int index);  // null if there is none

    int StateListenerPriority(State::Hub) const override { return 0; }  // after LoginCalendarSystem
    int StateListenerPriority(State::Map) const override { return 0; }
    void OnEnterState(State::Hub, State::Type previousState) override { Appear(); }
    void OnEnterState(State::Map, State::Type previousState) override { Appear(); }
    void OnExitState(State::Hub, State::Type nextState) override { Vanish(); }
    void OnExitState(State::Map, State::Type nextState) override { Vanish(); }

    DESCRIBE(LoginCalendarNavIconArray, base(Component), fields(Template, Icons))

private:
    void Appear();
    void Vanish();

    engine::Ref<engine::Object> Template;  // of a single icon
    engine::Ref<engine::Object> Icons;     // parent of the icons
    std::vector<engine::Ref<LoginCalendarNavIcon>> navIcons;
};

}  // namespace game
