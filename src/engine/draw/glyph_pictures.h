#pragma once
// Pictures made of glyphs, for sprites.

#include <string_view>

#include "engine/draw/sprite.h"

namespace engine {

// Draws an emoji. In "🔥+▲", what follows the plus is drawn small at the bottom right, with the fill and the border of
// `look`. Returns an empty bitmap if the emoji font doesn't have the emoji.
Bitmap DrawEmoji(std::string_view characters, const Shape& look);

// Draws a word in the game's bold face, with the fill and the border of `look`. The picture is at least as high as that
// of "0", so that pictures of digits fit together.
Bitmap DrawLetters(std::string_view word, const Shape& look);

}  // namespace engine
