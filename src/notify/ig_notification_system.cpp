#include "notify/ig_notification_system.h"

namespace game {

SYSTEM(IGNotificationSystem)

}  // namespace game
