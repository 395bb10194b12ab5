#pragma once
// Changes to a picture before it is shown: another hue, other colours, an outline around its visible parts.

#include "engine/draw/bitmap.h"
#include "engine/draw/paint_queue.h"

namespace engine {

struct PictureLook {
    float hue = 0;           // degrees by which the picture's hues are turned; greys stay
    PaintQueue::Job colors;  // a lookup table for all its colours, see LookedUp()
    Color outline{0, 0, 0, 0};
    float outline_width = 0;  // in pixels of the picture, which grows by Rim() on each side

    int Rim() const { return outline.a > 0 && outline_width > 0 ? int(std::ceil(outline_width)) + 1 : 0; }
    bool ChangesNothing() const { return hue == 0 && !colors && Rim() == 0; }
    Bitmap Apply(const Bitmap& plain) const;
};

Color TurnedHue(Color color, float degrees);

// Returns the colour that a lookup table has for another one, mixed from its nearest entries. The table consists of N
// squares of N x N pixels side by side, one for each level of blue. In a square, red grows to the right and green
// downwards.
Color LookedUp(Color color, const Bitmap& table);

// Returns the picture in white, with the same alpha.
Bitmap Silhouette(Bitmap bitmap);

}  // namespace engine
