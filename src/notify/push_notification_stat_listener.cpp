#include "notify/push_notification_stat_listener.h"

namespace game {

SYSTEM(PushNotificationStatListener)

}  // namespace game
