#include "meta/calendars/welcome_back_system.h"

namespace game {

SYSTEM(WelcomeBackSystem)

}  // namespace game
