#pragma once
// How a sprite becomes pieces on the sheet.

#include "engine/draw/painter.h"
#include "engine/draw/sheet.h"

namespace engine {

// `corners` are in pixels; `scale` tells how many pixels a unit has.
void PaintSprite(Sheet& sheet, const Sprite& sprite, const Corners& corners, float scale, const Paint& paint);

void PaintMesh(Sheet& sheet, const Sprite& sprite, std::span<const MeshPiece> pieces, const Affine& to_pixels,
               const Paint& paint);

}  // namespace engine
