#include "ui/system_button_event_handler_stack.h"

namespace game {

SYSTEM(SystemButtonEventHandlerStack)

}  // namespace game
