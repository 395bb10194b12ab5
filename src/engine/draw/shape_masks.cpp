/*
 * Draws the mask of a rounded shape, its border, shadow or glow as a small square bitmap. Draw()
 * takes its dimensions from Corner(), which includes the margin from Spread(), and turns each
 * pixel's distance to the edge into coverage.
 */
#include "engine/draw/shape_masks.h"

#include <cmath>

namespace engine {
namespace {

float Smooth(float t) {
    t = Clamp01(t);
    return t * t * (3 - 2 * t);
}

}  // namespace

int ShapeMask::Spread() const {
    return kind == MaskKind::Shadow || kind == MaskKind::Glow ? int(std::ceil(width)) : 0;
}

int ShapeMask::Corner() const {
    // The extra pixel puts the middle row and column past the rounding and the border or blur.
    return Spread() + int(std::ceil(std::max(radius, width))) + 1;
}

Bitmap ShapeMask::Draw() const {
    const int corner = Corner(), size = 2 * corner + 1;
    Bitmap bitmap(size, size);
    for (int y = 0; y <= corner; ++y) {
        for (int x = 0; x <= corner; ++x) {
            // The distance to the shape's edge: negative inside.
            const float dx = radius - (float(x - Spread()) + 0.5f), dy = radius - (float(y - Spread()) + 0.5f);
            const float away =
                std::hypot(std::max(dx, 0.0f), std::max(dy, 0.0f)) + std::min(std::max(dx, dy), 0.0f) - radius;
            float cover = Clamp01(0.5f - away);
            // Subtracting the same shape shrunk by `width` leaves a ring.
            if (kind == MaskKind::Border) cover -= Clamp01(0.5f - away - width);
            if (kind == MaskKind::Shadow) cover = Smooth(0.5f - away / (2 * width));
            if (kind == MaskKind::Glow) cover = std::pow(Clamp01(1 - std::abs(away) / width), 2.0f);
            const uint32_t pixel = uint32_t(Clamp01(cover) * 255 + 0.5f) * 0x01010101u;
            const int right = size - 1 - x, bottom = size - 1 - y;
            // One quarter is computed and mirrored; at x == corner, both columns are the same.
            bitmap.Row(y)[x] = bitmap.Row(y)[right] = bitmap.Row(bottom)[x] = bitmap.Row(bottom)[right] = pixel;
        }
    }
    return bitmap;
}

}  // namespace engine
