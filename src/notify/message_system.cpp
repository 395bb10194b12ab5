#include "notify/message_system.h"

namespace game {

SYSTEM(MessageSystem)

}  // namespace game
