#pragma once
// Turns sprites into pieces on the sheet.

#include "engine/draw/painter.h"
#include "engine/draw/sheet.h"

namespace engine {

// `corners` are in pixels; `scale` is the number of pixels per unit.
void PaintSprite(Sheet& sheet, const Sprite& sprite, const Corners& corners, float scale, const Paint& paint);

void PaintMesh(Sheet& sheet, const Sprite& sprite, std::span<const MeshPiece> pieces, const Affine& to_pixels,
               const Paint& paint);

}  // namespace engine
