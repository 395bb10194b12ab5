/*
 * Registers the component that reports the end of the banner animation.
 */
#include "board/cells/board_clear_anim_handler.h"

#include "engine/scene/reference.h"

namespace game {

REGISTER(BoardClearAnimHandler)

}  // namespace game
