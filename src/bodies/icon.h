#pragma once
// The icon of the game on a desktop: the fox, in front of the lake at dusk.

#include "engine/draw/bitmap.h"

namespace bodies {

engine::Bitmap PaintIcon(int pixels);  // a square with sides of this length

}  // namespace bodies
