#pragma once
// The picture of the game on a desktop: the first companion, before the lake at dusk.

#include "engine/draw/bitmap.h"

namespace bodies {

engine::Bitmap PaintIcon(int pixels);  // so wide and high

}  // namespace bodies
