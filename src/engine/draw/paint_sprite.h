#pragma once
// How a sprite becomes pieces on the canvas.

#include "engine/draw/canvas.h"
#include "engine/draw/painter.h"

namespace engine {

// `corners` are in pixels; `scale` tells how many pixels a unit has.
void PaintSprite(Canvas& canvas, const Sprite& sprite, const Corners& corners, float scale, const Paint& paint);

}  // namespace engine
