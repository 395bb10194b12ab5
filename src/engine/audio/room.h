#pragma once
// Puts a dry sound into a room: it rings on a little, differently left and right.

#include "engine/audio/samples.h"

namespace engine {

// Amount from 0 (none) to 1. A loop rings on into its own start.
Samples InRoom(const std::vector<float>& dry, float amount, bool loop);

float RoomTail(float amount);  // seconds that a sound rings on

}  // namespace engine
