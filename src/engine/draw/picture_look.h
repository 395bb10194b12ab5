#pragma once
// How a picture is changed before it is shown: another hue, an outline around what is solid.

#include "engine/draw/bitmap.h"

namespace engine {

struct PictureLook {
    float hue = 0;  // degrees that its colours are turned by; greys stay
    Color outline{0, 0, 0, 0};
    float outline_width = 0;  // in its pixels; the picture grows by as much on each side

    int Rim() const { return outline.a > 0 && outline_width > 0 ? int(std::ceil(outline_width)) + 1 : 0; }
    bool ChangesNothing() const { return hue == 0 && Rim() == 0; }
    Bitmap Apply(const Bitmap& plain) const;
};

Color TurnedHue(Color color, float degrees);

// All of it in white, as solid as it was.
Bitmap Silhouette(Bitmap bitmap);

}  // namespace engine
