// Paintings for Mrs Tuck's stall in the market.

#include <cmath>

#include "engine/draw/outlines.h"
#include "engine/draw/painting.h"
#include "things/thing.h"

namespace game {
namespace {

using engine::Clamp01;
using engine::Color;
using engine::HashNoise;
using engine::Lerp;
using engine::Painting;
using engine::Rgb;
using engine::Vec2;
using engine::outlines::Ease;

// The awning above the market: stripes that hang lower in their middle, and their shadow.
void PaintAwning(Painting& p, std::string_view) {
    constexpr float kStripe = 72, kLow = 40;
    const auto height = float(p.Height());
    // The lower border of the cloth, with y growing upwards: 40 at the seams between stripes, and
    // 40 - 26 = 14 in the middle of each.
    const auto edge = [](float x) {
        const float in = std::fmod(x, kStripe) / kStripe * 2 - 1;
        return kLow - 26 * std::sqrt(std::max(0.0f, 1 - in * in));
    };
    // Painted before the cloth, which covers its upper part. It fades in from 26 pixels below the
    // border to 8 above.
    p.FillAll([=](Vec2 at) { return Rgb(0x08041c, 0.5f * Ease(edge(at.x) - 26, edge(at.x) + 8, at.y)); });
    p.FillAll([=](Vec2 at) {
        const float up = (at.y - kLow) / (height - kLow), in = std::fmod(at.x, kStripe) / kStripe;
        // The picture is 1080 wide, which makes 15 stripes of 72, so the first and the last are
        // both red.
        const bool red = int(at.x / kStripe) % 2 == 0;
        Color color =
            red ? Lerp(Rgb(0xff7a6a), Rgb(0x8a2450), Clamp01(up)) : Lerp(Rgb(0xfff2d2), Rgb(0xb8849a), Clamp01(up));
        color = Lerp(color, Rgb(0x2a1040), 0.28f * std::abs(in * 2 - 1) * std::abs(in * 2 - 1));
        if (up < 0) color = Lerp(color, Rgb(0x2a1040), 0.12f);
        color = Lerp(color, Color(), 0.35f * Ease(0.05f, 0, std::abs(up - 0.02f)));
        // The cloth becomes opaque within one pixel above the border, which keeps the curve
        // smooth.
        return color.WithAlpha(Clamp01(at.y - edge(at.x)));
    });
}

// The shelves behind the counter, in lamplight: dark wood, and everything that Mrs Tuck would rather keep.
void PaintShelf(Painting& p, std::string_view) {
    const float width = float(p.Width()), height = float(p.Height());
    p.FillAll([=](Vec2 at) {
        const float grain = engine::CloudNoise(at.x / 160, at.y / 7, 4, 3);
        const Color wood = Lerp(Rgb(0x3a1c40), Rgb(0x7a4048), Clamp01(grain * 0.7f + at.y / height * 0.35f));
        // Dark joints between the planks, 92 pixels apart: at y = 46, 138, 230 and 322.
        return Lerp(wood, Rgb(0x1c0c2c), Ease(0.02f, 0, std::abs(std::fmod(at.y, 92.0f) / 92 - 0.5f)) * 0.5f);
    });
    p.Shine({width * 0.22f, height * 0.75f}, 420, Rgb(0xffa850, 0.5f));
    p.Shine({width * 0.8f, height * 0.9f}, 360, Rgb(0xffa850, 0.3f));
    constexpr const char* kThings[] = {"pot",  "candle",     "hat",   "sock",  "speckled_egg", "potion", "umbrella",
                                       "bell", "spectacles", "boots", "clock", "fiddle",       "apple",  "scroll"};
    constexpr int kPixels = 96;
    for (const float shelf : {118.0f, 232.0f}) {
        for (int i = 0; i < 12; ++i) {
            const float size = 62 + 22 * HashNoise(i, int(shelf)), x = 30 + float(i) * 86 + 16 * HashNoise(i, 3);
            // Steps of 5 through 14 things don't repeat within the 12 places of a shelf, as 5 and
            // 14 have no common factor. The shelf's height shifts the start: 118 begins at index
            // 6, the umbrella, and 232 at index 8, the spectacles.
            const engine::Bitmap thing =
                things::Paint(kThings[size_t(i * 5 + int(shelf)) % std::size(kThings)], kPixels);
            p.Dab({x + size / 2, shelf + 5}, size * 0.5f, Rgb(0x10061c, 0.5f));
            const float scale = size / float(thing.width);
            // Scaled first and then moved, so the position isn't scaled.
            p.Put(thing, engine::Affine::Moved({x, shelf - 2}) * engine::Affine::Scaled(scale, scale),
                  Color(0.52f, 0.4f, 0.52f));
        }
        // The board comes after the things and hides their lowest 6 pixels: they start at shelf -
        // 2, and it reaches up to shelf + 4.
        p.Box({0, shelf - 14, width, 18}, {Rgb(0x9a5a4a), Rgb(0x4a2438)});
        p.Box({0, shelf - 24, width, 10}, Rgb(0x140820, 0.5f));
    }
}

}  // namespace

PAINTED({"awning", 1080, 150, PaintAwning}, {"shelf", 1016, 330, PaintShelf})

}  // namespace game
