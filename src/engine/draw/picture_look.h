#pragma once
// Changes to a picture before it is shown: another hue, an outline around its visible parts.

#include "engine/draw/bitmap.h"

namespace engine {

struct PictureLook {
    float hue = 0;  // degrees by which the picture's hues are turned; greys stay
    Color outline{0, 0, 0, 0};
    float outline_width = 0;  // in pixels of the picture, which grows by Rim() on each side

    int Rim() const { return outline.a > 0 && outline_width > 0 ? int(std::ceil(outline_width)) + 1 : 0; }
    bool ChangesNothing() const { return hue == 0 && Rim() == 0; }
    Bitmap Apply(const Bitmap& plain) const;
};

Color TurnedHue(Color color, float degrees);

// Returns the picture in white, with the same alpha.
Bitmap Silhouette(Bitmap bitmap);

}  // namespace engine
