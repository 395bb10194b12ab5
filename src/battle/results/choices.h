#pragma once
// What the player can do after a fight opens by itself, over the board. Who still taps there hurries the enemy, and
// chooses nothing.

#include <vector>

#include "engine/core/object.h"

namespace game {

engine::Routine ShowOnceRested(std::vector<engine::Ref<engine::Object>> choices);

}  // namespace game
