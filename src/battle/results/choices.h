#pragma once
// Shows the buttons at the end of a battle once the player has stopped tapping, and after at least `wait` seconds. They
// appear by themselves, where the board was: a player who is still tapping there, to speed up the fight, would press
// one by accident.

#include <vector>

#include "engine/core/object.h"

namespace game {

engine::Routine ShowAfterTappingStops(std::vector<engine::Ref<engine::Object>> choices, float wait = 0);

}  // namespace game
