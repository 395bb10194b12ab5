#pragma once
// Calendars that give something for every day on which the player comes back.

#include "core/base/singleton.h"
#include "engine/base/not_built.h"
#include "engine/base/ordered_map.h"
#include "engine/core/event.h"
#include "start/auto_open_screen.h"

namespace game {

// What a calendar is like.
struct LoginCalendarMeta {
    int NumberOfDays = 0;
    double ClaimIntervalOverride = 0;  // seconds between two claims; 0: as long as for all
};

class LoginCalendarDataTable final : public MonoSingleton<LoginCalendarDataTable> {
public:
    void InitAsync() { NOT_BUILT("the calendars"); }
    engine::OrderedMap<int, LoginCalendarMeta> CalendarMetas;
    const LoginCalendarMeta* GetCalendarMeta(int pid) const {  // null when there is none
        NOT_BUILT("the calendars are not read");
        return CalendarMetas.Find(pid);
    }

    DESCRIBE(LoginCalendarDataTable)
};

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
