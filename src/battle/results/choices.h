#pragma once
// Shows the buttons at the end of a battle once the player hasn't tapped for `pause` seconds, and after at least `wait`
// seconds. They appear by themselves, where the board was: a player who is still tapping there, to speed up the fight,
// would press one by accident.

#include <vector>

#include "engine/core/object.h"

namespace game {

engine::Routine ShowAfterTappingStops(std::vector<engine::Ref<engine::Object>> choices, float pause = 0.6f,
                                      float wait = 0);

}  // namespace game
