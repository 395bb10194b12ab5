#include "arena/arena_screen_transition.h"

namespace game {

SYSTEM(ArenaScreenTransition)

}  // namespace game
