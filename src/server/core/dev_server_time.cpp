#include "server/core/dev_server_time.h"

namespace game {

SYSTEM(DevServerTime)

}  // namespace game
