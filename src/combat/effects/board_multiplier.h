#pragma once
// The bonus that some leaders give to all blocks of one element.

#include "content/types/effect_type.h"

namespace game {

// Returns the bonus for blocks with this effect: 0.5 adds half of a block's normal strength. 0 without a board.
float BoardMultiplier(EffectType block_effect);

}  // namespace game
