#pragma once
// Leaders whose blocks of an element count for more.

#include "content/types/effect_type.h"

namespace game {

// What the board adds to the strength of such a block: 0.5 for half as much again as it has by itself.
float BoardMultiplier(EffectType of_block);

}  // namespace game
