#pragma once
// How a text becomes pieces on the canvas.

#include "engine/draw/canvas.h"
#include "engine/draw/painter.h"

namespace engine {

// `place` goes from units in the text's box to pixels.
void PaintText(Canvas& canvas, const TextLayout& text, const Affine& place, const Paint& paint, int visible_characters);

}  // namespace engine
