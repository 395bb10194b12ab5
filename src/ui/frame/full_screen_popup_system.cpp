/*
 * Registers FullScreenPopupSystem, whose methods are all defined in its class.
 */
#include "ui/frame/full_screen_popup_system.h"

namespace game {

SYSTEM(FullScreenPopupSystem)

}  // namespace game
