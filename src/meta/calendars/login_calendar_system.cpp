#include "meta/calendars/login_calendar_system.h"

namespace game {

SYSTEM(LoginCalendarSystem)

}  // namespace game
