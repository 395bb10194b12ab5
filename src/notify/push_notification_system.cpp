#include "notify/push_notification_system.h"

namespace game {

SYSTEM(PushNotificationSystem)
SYSTEM(ScheduledPushNotificationSystem)

}  // namespace game
