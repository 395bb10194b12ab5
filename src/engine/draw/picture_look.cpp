/*
 * Changes the look of a finished bitmap: Apply draws an outline around its visible pixels, then
 * lays the picture over it with its hue turned and its colours replaced through a table, in this
 * order. Bitmaps hold premultiplied pixels, while the colour functions work on plain colours, so
 * Apply multiplies by alpha only when it packs. Silhouette stands apart and keeps nothing but the
 * shape.
 */
#include "engine/draw/picture_look.h"

#include <cmath>

namespace engine {
namespace {

uint32_t Packed(Color c) {  // takes a colour that is already premultiplied by alpha
    const auto part = [](float value) { return uint32_t(Clamp01(value) * 255 + 0.5f); };
    return part(c.a) << 24 | part(c.r) << 16 | part(c.g) << 8 | part(c.b);
}

// A pixel that a round pen reaches: its offset from the pen's centre, and how much of the pixel the pen covers.
struct PenDot {
    int x, y;
    float cover;
};
std::vector<PenDot> Pen(float width) {
    std::vector<PenDot> dots;
    const int reach = int(std::ceil(width)) + 1;
    for (int y = -reach; y <= reach; ++y)
        for (int x = -reach; x <= reach; ++x) {
            const float cover = Clamp01(width + 0.5f - std::hypot(float(x), float(y)));
            if (cover > 0) dots.push_back({x, y, cover});
        }
    return dots;
}

}  // namespace

// Turns the hue but keeps the largest and smallest part, and alpha. Greys have no hue and return
// early, which also avoids dividing by a span of 0.
Color TurnedHue(Color c, float degrees) {
    const float most = std::max({c.r, c.g, c.b}), span = most - std::min({c.r, c.g, c.b});
    if (span < 0.01f || degrees == 0) return c;
    // The hue in sixths of the circle: red is 0, green 2, blue 4. Turning pure red by 120 degrees
    // adds 2, so part(5) gives 0, part(3) gives 1 and part(1) gives 0, which is green.
    const float side = most == c.r ? (c.g - c.b) / span : most == c.g ? 2 + (c.b - c.r) / span : 4 + (c.r - c.g) / span;
    const auto part = [&](float offset) {
        const float k = Wrap(offset + side + degrees / 60, 6);
        return most - span * std::clamp(std::min(k, 4 - k), 0.0f, 1.0f);
    };
    return {part(5), part(3), part(1), c.a};
}

// The table is a row of square tiles, as many as it is high: blue picks the tile, red the column
// in it and green the row. Between entries it mixes the eight nearest ones. Alpha passes through
// unchanged.
Color LookedUp(Color color, const Bitmap& table) {
    const int last = table.height - 1;
    const float place[] = {Clamp01(color.r) * float(last), Clamp01(color.g) * float(last),
                           Clamp01(color.b) * float(last)};
    Color mixed{0, 0, 0, color.a};
    for (int corner = 0; corner < 8; ++corner) {  // of the cube of entries around the colour
        int entry[3];
        float share = 1;
        for (int i = 0; i < 3; ++i) {
            const int low = int(place[i]), high = corner >> i & 1;
            const float above = place[i] - float(low);
            // At full strength `low` is already the last entry. The limit keeps the upper
            // neighbour inside the table, and its share is 0 then anyway.
            entry[i] = std::min(low + high, last);
            share *= high ? above : 1 - above;
        }
        if (share == 0) continue;
        const Color found = table.At(entry[2] * table.height + entry[0], entry[1]);
        mixed.r += found.r * share, mixed.g += found.g * share, mixed.b += found.b * share;
    }
    return mixed;
}

Bitmap PictureLook::Apply(const Bitmap& plain) const {
    if (ChangesNothing() || !plain) return plain;
    const int rim = Rim();
    Bitmap result(plain.width + 2 * rim, plain.height + 2 * rim);
    if (rim > 0) {
        // Moves the pen over all visible pixels. Each pixel of the outline keeps the highest alpha that this gives it.
        const std::vector<PenDot> pen = Pen(outline_width);
        std::vector<float> near(result.pixels.size());
        for (int y = 0; y < plain.height; ++y)
            for (int x = 0; x < plain.width; ++x) {
                const float alpha = float(plain.Row(y)[x] >> 24) / 255;
                if (alpha == 0) continue;
                const auto solid = [&](int dx, int dy) {
                    const int i = x + dx, j = y + dy;
                    return i >= 0 && j >= 0 && i < plain.width && j < plain.height && plain.Row(j)[i] >> 24 == 255;
                };
                // `at` is offset by the rim, and the pen writes around it without a bounds check.
                // So Rim() must be at least the distance of the farthest dot in the pen.
                float* at = &near[size_t(y + rim) * size_t(result.width) + size_t(x + rim)];
                if (solid(0, 0) && solid(-1, 0) && solid(1, 0) && solid(0, -1) &&
                    solid(0, 1)) {  // inside a solid area, the pen would reach nothing new
                    *at = 1;
                    continue;
                }
                for (const PenDot& dot : pen) {
                    // Taking the highest value instead of a sum keeps the outline of a faint pixel
                    // as faint as the pixel, however many neighbours reach the same place.
                    float& to = at[dot.y * result.width + dot.x];
                    to = std::max(to, dot.cover * alpha);
                }
            }
        for (size_t i = 0; i < near.size(); ++i) {
            const float alpha = near[i] * outline.a;
            result.pixels[i] = Packed({outline.r * alpha, outline.g * alpha, outline.b * alpha, alpha});
        }
    }
    for (int y = 0; y < plain.height; ++y)
        for (int x = 0; x < plain.width; ++x) {
            uint32_t& to = result.Row(y + rim)[x + rim];
            const uint32_t alpha = plain.Row(y)[x] >> 24;
            if (alpha == 0) continue;
            Color top = TurnedHue(plain.At(x, y), hue);
            if (colors) top = LookedUp(top, colors.Get());
            const float rest = 1 - top.a;
            // What is already there, the outline, is premultiplied, so it only needs scaling by
            // what the picture lets through. An outline thus shows through half-transparent
            // pixels.
            const auto under = [&](int shift) { return float(to >> shift & 255) / 255 * rest; };
            to = Packed(
                {top.r * top.a + under(16), top.g * top.a + under(8), top.b * top.a + under(0), top.a + under(24)});
        }
    return result;
}

Bitmap Silhouette(Bitmap bitmap) {
    // Copies alpha into all four bytes, which is premultiplied white: a pixel with alpha 0x80
    // becomes 0x80808080.
    for (uint32_t& pixel : bitmap.pixels) pixel = (pixel >> 24) * 0x01010101u;
    return bitmap;
}

}  // namespace engine
