// Pictures of the UI kit that are painted by code: icons of the elements, stars, soft shadows, and dusk over the lake.
//
//   painted:element,fire     also water, earth, light, dark, inert
//   painted:star             painted:star,dark is a star that isn't won yet
//   painted:shade            a soft shadow below things that stand on the ground
//   painted:dusk             the lake at dusk, for the upper part of a screen

#include <cmath>

#include "engine/draw/painting.h"

namespace game {
namespace {

using engine::CloudNoise;
using engine::Color;
using engine::HashNoise;
using engine::Lerp;
using engine::Outline;
using engine::Painting;
using engine::Rgb;
using engine::Vec2;
using engine::outlines::Ease;
using engine::outlines::Turned;
namespace outlines = engine::outlines;

// ---- Icons of the elements: a gem with a mark on it ----

float Flame(Vec2 at) {
    constexpr float kSize = 0.56f;
    // Enlarging the coordinates shrinks the flame. The result is multiplied by kSize again, so
    // that distances are back in the caller's units.
    at = (at + Vec2{0.02f, 0.16f}) * (1 / kSize);
    at.x += 0.2f * std::sin(at.y * 3.1f + 0.3f) * Ease(-0.5f, 0.9f, at.y);
    const float body = outlines::Drop(at + Vec2{0, 0.36f}, 0.6f, 0.05f, 1.25f);
    const float side = outlines::Drop(Turned(at - Vec2{0.34f, -0.28f}, -14), 0.32f, 0.04f, 0.72f);
    // The smaller distance joins both drops into one shape.
    return std::min(body, side) * kSize;
}

// The overlap of two circles, shifted sideways by kOff in opposite directions. The radius makes
// them cross at kSize above and below the middle, so the leaf is 1.04 long and about 0.58 wide.
// The vein term is positive within 0.025 of the axis, which cuts a slit along the leaf.
float Leaf(Vec2 at) {
    constexpr float kSize = 0.52f, kOff = kSize * 0.62f;
    const float radius = std::sqrt(kOff * kOff + kSize * kSize);
    at = Turned(at, -35);
    const float vein = 0.025f - std::abs(at.x);
    return std::max({outlines::Circle(at - Vec2{kOff, 0}, radius), outlines::Circle(at + Vec2{kOff, 0}, radius), vein});
}

// A disc minus a slightly smaller, shifted disc. Negative distances are inside, so subtracting the
// second length from its radius turns that disc into a hole, and max keeps what is in the first
// disc but outside the second.
float Moon(Vec2 at) {
    constexpr float kSize = 0.46f;
    at = Turned(at, -20) + Vec2{0.05f, 0};
    return std::max(outlines::Circle(at, kSize),
                    kSize * 0.86f - engine::Length(at - Vec2{kSize * 0.48f, kSize * 0.22f}));
}

const Painting::Stone kGems[] = {
    {"fire", [](Vec2 at) { return outlines::Regular(at + Vec2{0, 0.16f}, 3, 1.12f, 0.3f); }, Rgb(0xff8a3c),
     Rgb(0xe02318), Rgb(0x7a0d14), Flame, Rgb(0xfff6b8), Rgb(0xffc23a)},
    {"water", [](Vec2 at) { return outlines::Circle(at, 0.86f); }, Rgb(0x63cdff), Rgb(0x1557d6), Rgb(0x0a2a7e),
     [](Vec2 at) { return outlines::Drop(at + Vec2{0, 0.16f}, 0.32f, 0.03f, 0.68f); }, Rgb(0xffffff), Rgb(0xb4ecff)},
    {"earth", [](Vec2 at) { return outlines::Regular(at, 6, 0.93f, 0.16f); }, Rgb(0x93e04a), Rgb(0x1f8a3a),
     Rgb(0x0b4524), Leaf, Rgb(0xf4ffc8), Rgb(0xb9f07a)},
    {"light", [](Vec2 at) { return outlines::Star(at, 8, 0.98f, 3.1f, 0.1f); }, Rgb(0xffe873), Rgb(0xf29a12),
     Rgb(0x8a4a06), [](Vec2 at) { return outlines::Circle(at, 0.36f); }, Rgb(0xffffff), Rgb(0xfff0a0)},
    {"dark", [](Vec2 at) { return outlines::Box(Turned(at, 45), {0.74f, 0.74f}, 0.2f); }, Rgb(0xb673ff), Rgb(0x5420b8),
     Rgb(0x2a0c66), Moon, Rgb(0xffffff), Rgb(0xe2c8ff)},
    {"inert", [](Vec2 at) { return outlines::Box(at, {0.8f, 0.78f}, 0.3f); }, Rgb(0xa5a9c0), Rgb(0x565a78),
     Rgb(0x262840), [](Vec2 at) { return outlines::Box(Turned(at, 30), {0.3f, 0.2f}, 0.1f); }, Rgb(0xe4e6f4),
     Rgb(0xb4b8d0)},
};

// The names in kGems are the words after the comma in "painted:element,fire". An unknown name sets
// no gem.
void PaintElement(Painting& p, std::string_view which) {
    p.MeasureFromCenter();
    for (const Painting::Stone& gem : kGems)
        if (gem.name == which) p.Set(gem);
}

void PaintStar(Painting& p, std::string_view which) {
    const Outline star = [](Vec2 at) { return outlines::Star(at + Vec2{0, 0.04f}, 5, 0.92f, 3, 0.14f); };
    // Any other word, or none, gives the bright star.
    const bool dark = which == "dark";
    p.MeasureFromCenter();
    p.Shadow(star, {.drop = 0.06f, .color = Color(0.02f, 0.02f, 0.1f, 0.5f)});
    p.Solid(star, {.top = dark ? Rgb(0x35448a) : Rgb(0xffee8a),
                   .bottom = dark ? Rgb(0x1a2458) : Rgb(0xf59a1c),
                   .rim = dark ? Rgb(0x0b1034) : Rgb(0x8a4206),
                   .bevel = 0.16f,
                   .rim_width = 0.07f,
                   .gloss = 0.25f});
}

void PaintShade(Painting& p, std::string_view) {
    const float width = float(p.Width()), height = float(p.Height());
    p.FillAll([=](Vec2 at) {
        // Scales each axis by its own size, so the round falloff becomes an ellipse that fits the
        // picture. In a width of 128, x = 64 gives 0 and x = 128 gives 1.
        const Vec2 from_middle{at.x / width * 2 - 1, at.y / height * 2 - 1};
        return Color(0.03f, 0.01f, 0.1f, Ease(1, 0.25f, engine::Length(from_middle)) * 0.62f);
    });
}

// ---- Dusk over the lake ----

// Returns the height of the treetops on a hill, in pixels above the lower edge of the picture.
float Woods(float x, float base, float height, float tree, int seed) {
    const float hills = CloudNoise(x / 330, 0, seed, 3);
    float top = 0;
    // Three rows of triangular trees overlap, and the highest one at each x forms the skyline.
    for (const float width : {11.0f, 17.0f, 27.0f}) {
        // from_trunk is 0 in the middle of a cell and 1 at its borders. With a width of 11, x =
        // 16.5 is at a trunk and x = 22 is between two trees.
        const float cell = std::floor(x / width), from_trunk = std::abs(x / width - cell - 0.5f) * 2;
        // Hashing the cell rather than x gives all pixels of a tree the same height.
        const float grown = 0.35f + 0.65f * HashNoise(int(cell), int(width), seed);
        // Wider trees are also taller: the last factor is 0.72 for a width of 11 and 1.04 for 27.
        top = std::max(top, (1 - from_trunk) * grown * tree * (0.5f + width / 50));
    }
    return base + hills * height + top;
}

// Paints from back to front: sky and lake, the far woods, the near woods, then the stars. Later
// layers cover earlier ones, so the order matters.
void PaintDusk(Painting& p, std::string_view) {
    const float width = float(p.Width()), height = float(p.Height());
    constexpr float kShore = 96;  // the far shore of the lake, in pixels above the lower edge
    const Vec2 sun{0.74f * width, kShore + 12};
    p.FillAll([=](Vec2 at) {
        // 0 at the shore and 1 at the upper edge; negative values are the lake.
        const float up = (at.y - kShore) / (height - kShore);
        if (up > 0) {
            // Both gradients have the same colour at 0.36, so no seam shows where they meet.
            Color sky = up > 0.36f ? Lerp(Rgb(0x5a2f7c), Rgb(0x1c1450), (up - 0.36f) / 0.64f)
                                   : Lerp(Rgb(0xd9667a), Rgb(0x5a2f7c), up / 0.36f);
            // The different divisors make the glow twice as wide as it is high.
            const Vec2 from_sun{(at.x - sun.x) / 460, (at.y - sun.y) / 230};
            const float warm = engine::Clamp01(1 - engine::Length(from_sun));
            sky = Lerp(sky, Rgb(0xff9a5a), warm * warm * 0.6f);
            // Noise stretched sideways gives flat clouds. Subtracting 0.52 leaves clear sky
            // wherever the noise is lower.
            const float cloud = CloudNoise(at.x / 300, at.y / 46, 5) - 0.52f;
            return Lerp(sky, Rgb(0xffb0a0), engine::Clamp01(cloud * 1.6f) * Ease(0.9f, 0.2f, up) * 0.5f);
        }
        Color lake = Lerp(Rgb(0x2a2258), Rgb(0x4a2f6c), at.y / kShore);
        // The much smaller divisor for y squeezes the noise into thin horizontal streaks, like
        // light on ripples.
        const float glitter = CloudNoise(at.x / 90, at.y / 3.2f, 9, 2);
        // Limits the glitter to a path that fades out 260 pixels to either side of the sun.
        const float below_sun = engine::Clamp01(1 - std::abs(at.x - sun.x) / 260) * Ease(0, kShore, at.y);
        return Lerp(lake, Rgb(0xffb890), engine::Clamp01(glitter * 2 - 1.02f) * below_sun);
    });
    const Color far = Rgb(0x6a3a78), near = Rgb(0x32205a);
    p.FillAll([=](Vec2 at) {
        // The clamped difference softens the skyline over one pixel: 0.4 pixels below it, the
        // alpha is 0.4. The test of at.y keeps the woods from covering the lake.
        return far.WithAlpha(at.y > kShore - 2 ? engine::Clamp01(Woods(at.x, kShore, 96, 18, 21) - at.y) : 0);
    });
    p.FillAll([=](Vec2 at) {
        // This range starts 22 pixels below the shore, so it shows only where hills and trees rise
        // above the waterline. Elsewhere the far woods stay visible.
        return near.WithAlpha(at.y > kShore - 4 ? engine::Clamp01(Woods(at.x + 90, kShore - 22, 62, 34, 47) - at.y)
                                                : 0);
    });
    for (int i = 0; i < 70; ++i) {
        // The square root moves stars towards the top: a hash of 0.25 lands at 0.75 of the height,
        // not 0.625. Hashes of the index repeat the same stars in every painting.
        const Vec2 at{HashNoise(i, 1) * width, height * (0.5f + 0.5f * std::sqrt(HashNoise(i, 2)))};
        // Multiplying two hashes makes large stars rare; two halves give 1.8 of at most 3.6.
        const float size = 1.2f + 2.4f * HashNoise(i, 3) * HashNoise(i, 4);
        p.Shine(at, size * 2, Color(1, 0.95f, 0.85f, 0.35f + 0.6f * HashNoise(i, 5)), 1.4f);
    }
}

// The dusk uses distances in pixels, such as kShore, so another size here would change its
// composition, not just its scale.
PAINTED({"element", 180, 180, PaintElement}, {"star", 160, 160, PaintStar}, {"shade", 128, 40, PaintShade},
        {"dusk", 1080, 640, PaintDusk})

}  // namespace
}  // namespace game
