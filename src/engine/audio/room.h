#pragma once
// Puts a dry sound into a room: it rings on a little, differently left and right.

#include "engine/audio/samples.h"

namespace engine {

inline constexpr float kRoomTail = 0.5f;  // seconds that a sound in a room rings on

// Amount from 0 (none) to 1. A loop rings on into its own start.
Samples InRoom(const std::vector<float>& dry, float amount, bool loop);

}  // namespace engine
