#pragma once
// White pictures of rounded shapes, from which shapes of any size are drawn: the corners are copied, and all between
// them is stretched. Lengths are in pixels.

#include "engine/draw/bitmap.h"

namespace engine {

enum class MaskKind : uint32_t {
    Area = 1,  // the shape itself
    Border,    // a line of the given width along its edge, inside
    Shadow,    // fading over the width on both sides of the edge
    Glow       // strongest on the edge, and fading over the width on both sides of it
};

struct ShapeMask {
    MaskKind kind;
    float radius, width = 0;

    // Spread() is how far the mask reaches beyond the shape's edge. Corner() is the length of a corner, with Spread().
    int Spread() const;
    int Corner() const;
    Bitmap Draw() const;  // two corners and one pixel between them in each direction
};

}  // namespace engine
