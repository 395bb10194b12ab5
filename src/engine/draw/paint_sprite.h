#pragma once
// Turns sprites into pieces for the DrawBatch.

#include "engine/draw/draw_batch.h"
#include "engine/draw/painter.h"

namespace engine {

// `corners` are in pixels; `scale` is the number of pixels per unit.
void PaintSprite(DrawBatch& batch, const Sprite& sprite, const Corners& corners, float scale, const Paint& paint);

void PaintMesh(DrawBatch& batch, const Sprite& sprite, std::span<const MeshPiece> pieces, const Affine& to_pixels,
               const Paint& paint);

}  // namespace engine
