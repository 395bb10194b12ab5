#pragma once
// Brings what happens in the window to the one door for input.

#include "engine/base/math.h"

union SDL_Event;

namespace engine {

// Mouse, wheel, keys and typed text; everything else is left to the caller. The window's size is in its own points,
// which may be larger than the pixels of the screen.
void TakeWindowEvent(const SDL_Event& event, Vec2 window_size);

}  // namespace engine
