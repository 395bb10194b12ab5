/*
 * Hands the two calendar singletons from the header to SYSTEM.
 */
#include "meta/login_calendar_system.h"

namespace game {

SYSTEM(LoginCalendarDataTable)
SYSTEM(LoginCalendarSystem)

}  // namespace game
