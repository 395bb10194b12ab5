#include "notify/analytics_system.h"

namespace game {

SYSTEM(AnalyticsSystem)

}  // namespace game
