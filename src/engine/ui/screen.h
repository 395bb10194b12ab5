#pragma once
// The surface that the player looks at, in pixels from the bottom left corner. The window tells its size; without one
// it is the size that everything is designed for.

#include "engine/base/math.h"

namespace engine::Screen {

Vec2 Size();
void SetSize(Vec2 pixels);

// Gestures measure in inches, so that a finger has as far to go on every screen.
float PixelsPerInch();
void SetPixelsPerInch(float pixels);

}  // namespace engine::Screen
