#pragma once
// How a sprite becomes pieces on the sheet.

#include "engine/draw/painter.h"
#include "engine/draw/sheet.h"

namespace engine {

// `corners` are in pixels; `scale` tells how many pixels a unit has.
void PaintSprite(Sheet& sheet, const Sprite& sprite, const Corners& corners, float scale, const Paint& paint);

}  // namespace engine
