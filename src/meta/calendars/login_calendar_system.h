#pragma once
// Calendars that give something for every day on which the player comes back.

#include "core/base/singleton.h"
#include "engine/base/not_built.h"
#include "engine/core/event.h"
#include "meta/calendars/login_calendar_data_table.h"
#include "start/auto_open_screen.h"

namespace game {

class LoginCalendarSystem final : public MonoSingleton<LoginCalendarSystem>, public IAutoOpenScreen {
public:
    bool IsInitialised = false;
    engine::Event<> FirstCalendarActivated, DayClaimedEvent;

    bool AutoOpen() override {  // presses the icon of the calendar that AutoOpenStateSystem::CalendarTarget counts
        NOT_BUILT("the icons of the calendars");
        return false;
    }

    DESCRIBE(LoginCalendarSystem)
};

}  // namespace game
