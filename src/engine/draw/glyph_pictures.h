#pragma once
// Pictures made of glyphs, for sprites.

#include <string_view>

#include "engine/draw/sprite.h"

namespace engine {

// "🔥+▲": what follows the plus is written small at the bottom right, in the look of the shape. None when no font has
// the emoji.
Bitmap DrawEmoji(std::string_view characters, const Shape& look);

// A word in the bold face of the game, with the fill and the border of the shape. Pictures of digits are equally high.
Bitmap DrawLetters(std::string_view word, const Shape& look);

}  // namespace engine
