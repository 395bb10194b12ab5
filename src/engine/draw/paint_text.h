#pragma once
// Turns a text into pieces on the sheet.

#include "engine/draw/painter.h"
#include "engine/draw/sheet.h"

namespace engine {

// `place` leads from units in the text's box to pixels.
void PaintText(Sheet& sheet, const TextLayout& text, const Affine& place, const Paint& paint, int visible_characters,
               std::span<const LetterPose> letters);

}  // namespace engine
