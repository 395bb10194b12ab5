#pragma once
// Turns a text into pieces for the DrawBatch.

#include "engine/draw/draw_batch.h"
#include "engine/draw/painter.h"

namespace engine {

// `place` leads from units in the text's box to pixels.
void PaintText(DrawBatch& batch, const TextLayout& text, const Affine& place, const Paint& paint,
               int visible_characters, std::span<const LetterPose> letters);

}  // namespace engine
