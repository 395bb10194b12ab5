// The signs of the leagues, such as "painted:league,silver_2": a shield of the league's metal, with an object on it.
// And the trophy road: "painted:road" is a piece of it, 800 pixels high, that continues in the next piece.
// "painted:road_light" is the light on such a piece.

#include <cmath>

#include "engine/draw/painting.h"
#include "things/thing.h"

namespace game {
namespace league_art {

using engine::Clamp01;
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

// ---- Signs ----

struct Metal {
    // Colours as 0xRRGGBB. These three are for the cast parts: leaves, spikes and the body of the
    // shield. The field is the plate inside the shield, and the mark is for the gems.
    uint32_t top, bottom, rim;
    uint32_t field_top, field_bottom, field_rim;
    uint32_t mark_top, mark_bottom;
    // Counted for one side, so 7 makes a wreath of 14.
    int leaves;
};
constexpr Metal kStone{0xc8cede, 0x6c7590, 0x2a304a, 0x4a5a92, 0x263262, 0x161e44, 0xf2f4ff, 0xa8b2d4, 0},
    kBronze{0xffc491, 0xa8562a, 0x4a1d0e, 0x8a3a4a, 0x4a1834, 0x2c0c20, 0xffe9cc, 0xf0a25c, 3},
    kSilverOne{0xffffff, 0x8fa2c6, 0x2c3a62, 0x3f74d8, 0x1c3688, 0x0e1c50, 0xffffff, 0xb8d0ff, 5},
    kGoldOne{0xfff2a0, 0xe8921a, 0x6e3206, 0xa8342e, 0x5c1030, 0x3a081c, 0xfffbe0, 0xffc83a, 7},
    kChampion{0xfff6c8, 0xf0a82a, 0x5a2406, 0x8a4af0, 0x3a1290, 0x1e0656, 0xffffff, 0xffd86a, 9};

// One league and what its sign shows. The metal must be a reference to the constant itself,
// because PaintLeague recognises the champion by its address.
struct Storey {
    std::string_view league;
    const Metal& metal;
    int gems;
    std::string_view thing;  // the object on the shield
};
// The names are compared exactly with the text after the comma, and an unknown one paints nothing.
constexpr Storey kStoreys[] = {
    {"stepping_stones", kStone, 0, "broom"},   {"bronze_1", kBronze, 1, "door"},
    {"bronze_2", kBronze, 2, "coat"},          {"bronze_3", kBronze, 3, "pot"},
    {"silver_1", kSilverOne, 1, "sofa"},       {"silver_2", kSilverOne, 2, "ladder"},
    {"silver_3", kSilverOne, 3, "picture"},    {"gold_1", kGoldOne, 1, "parcel"},
    {"gold_2", kGoldOne, 2, "window"},         {"gold_3", kGoldOne, 3, "roof"},
    {"champion", kChampion, 0, "weathercock"},
};

float Shield(Vec2 at, float grow) {
    at.y -= 0.04f;
    constexpr float kHalf = 0.5f, kSide = 0.29f;
    const float x = std::abs(at.x);
    // The top edge is 0.66 high in the middle, dips below 0.5 on the way out and rises to 0.52 at
    // the corners.
    const float edge = 0.5f + 0.16f * Ease(0.28f, 0, x) - 0.1f * Ease(0.1f, 0.42f, x) + 0.12f * Ease(0.36f, 0.5f, x);
    const float above = std::max(x - kHalf, at.y - edge);
    const float below = engine::Length(Vec2{x + kSide, at.y}) - kHalf - kSide;
    return (at.y > 0 ? above : below) - grow;
}

// A leaf of the wreath; 0 is the lowest one.
Outline Leaf(int number, float side) {
    // Degrees along an ellipse around the shield. Leaf 0 is at -72 and leaf 8, the last one of the
    // champion, at 28. Higher leaves are slightly larger.
    const float turn = -72 + float(number) * 12.5f, size = 0.125f + 0.004f * float(number);
    const float angle = turn * engine::kToRadians;
    const Vec2 foot{std::cos(angle) * 0.7f, std::sin(angle) * 0.76f + 0.02f};
    return [=](Vec2 at) {
        // Mirrors the point for the left side, so that both halves of the wreath share one shape.
        at.x *= side;
        at = Turned(at - foot, turn - 34);
        // The leaf is the overlap of two circles. With off at 0.75 of size the radius is 1.25 of
        // size, so the leaf reaches size lengthwise and half of that sideways.
        const float off = size * 0.75f, round = std::sqrt(off * off + size * size);
        return std::max(engine::Length(at - Vec2{off, 0}), engine::Length(at + Vec2{off, 0})) - round;
    };
}

void PaintLeague(Painting& p, std::string_view which) {
    const Storey* storey = std::ranges::find(kStoreys, which, &Storey::league);
    if (storey == std::end(kStoreys)) return;
    const Metal& metal = storey->metal;
    const auto cast = [&](float bevel, float rim_width, float gloss) {
        return Painting::Body{Rgb(metal.top), Rgb(metal.bottom), Rgb(metal.rim), bevel, rim_width, gloss};
    };
    p.MeasureFromCenter();
    // Painted from back to front: the shield comes after the leaves and spikes and covers their
    // inner ends.
    for (int i = 0; i < metal.leaves; ++i)
        for (const float side : {-1.0f, 1.0f}) p.Solid(Leaf(i, side), cast(0.05f, 0.022f, 0));
    if (&metal == &kChampion)
        for (const float side : {-1.0f, 0.0f, 1.0f}) {
            const Outline spike = [=](Vec2 at) {
                return outlines::Drop(Turned(at - Vec2{side * 0.26f, 0.52f}, side * -16), 0.13f, 0.015f, 0.32f);
            };
            p.Solid(spike, cast(0.06f, 0.022f, 0.2f));
        }
    const Outline shield = [](Vec2 at) { return Shield(at, 0.1f); };
    p.Shadow(shield, {.drop = 0.06f, .blur = 0.1f});
    p.Solid(shield, cast(0.12f, 0.028f, 0.25f));
    // The same shape, but smaller. Between 0.1 outside and 0.02 inside, a rim of 0.12 stays
    // visible in the league's metal.
    p.Solid([](Vec2 at) { return Shield(at, -0.02f); },
            {Rgb(metal.field_top), Rgb(metal.field_bottom), Rgb(metal.field_rim), 0.05f, 0.03f, 0.3f});

    // The object moves up when there are gems. Its picture is 0.76 high, so it then ends at -0.26,
    // just above the row of gems around -0.38.
    const Vec2 middle{0, storey->gems > 0 ? 0.12f : 0.04f};
    p.Shine(middle, 0.56f, Rgb(0xfff0c0, 0.5f));
    constexpr float kWide = 0.76f;
    const engine::Bitmap thing = things::Paint(storey->thing, 256);
    const float scale = kWide / float(thing.width);
    const Vec2 corner = middle - Vec2{kWide, kWide} / 2;
    // Three faint dark copies, the farthest first. They overlap near the object, so the shadow is
    // densest there and fades downwards.
    for (const float down : {0.045f, 0.03f, 0.015f})
        p.Put(thing, {{scale, 0}, {0, scale}, corner - Vec2{0, down}}, Color(0, 0, 0.08f, 0.3f));
    p.Put(thing, {{scale, 0}, {0, scale}, corner});

    for (int i = 0; i < storey->gems; ++i) {
        // Keeps the row centred: 3 gems are at -0.2, 0 and 0.2, and 2 gems at -0.1 and 0.1.
        const Vec2 place{(float(i) - float(storey->gems - 1) / 2) * 0.2f, -0.38f};
        p.Solid([=](Vec2 at) { return outlines::Box(Turned(at - place, 45), {0.072f, 0.072f}, 0.02f); },
                {Rgb(metal.mark_top), Rgb(metal.mark_bottom), Rgb(metal.rim), 0.04f, 0.02f, 0});
    }
}

// ---- The trophy road ----

constexpr float kStretch = 800, kSwing = 205;

// The curve makes one full wave in each piece, so both its position and its direction match where
// two pieces meet. It swings from 335 to 745 around the centre of a picture 1080 wide.
float Middle(float y) {
    return 540 + kSwing * std::sin(y / kStretch * 2 * engine::kPi);
}
// The sideways distance is divided by the steepness of the curve to come close to the true
// distance. At y = 0 the slope is about 1.6 and the divisor about 1.9; without it the road would
// be only about half as wide there.
float FromMiddle(Vec2 at) {
    const float slope = kSwing * 2 * engine::kPi / kStretch * std::cos(at.y / kStretch * 2 * engine::kPi);
    return std::abs(at.x - Middle(at.y)) / std::sqrt(1 + slope * slope);
}

// Noise that repeats after each piece of the road, so that there is no visible seam.
float Around(Vec2 at, float wide, float high, int seed) {
    const float part = at.y / kStretch;
    // Up to 560 this is plain noise. From there it blends into the noise of one piece earlier,
    // until y = 800 gives exactly the value of y = 0.
    return Lerp(CloudNoise(at.x / wide, at.y / high, seed), CloudNoise(at.x / wide, (at.y - kStretch) / high, seed),
                Ease(0.7f, 1, part));
}

Color Setts(Vec2 at) {  // paving stones in rows
    constexpr float kLong = 48, kHigh = 32;
    // Every second row is shifted by half a stone. A piece holds 25 whole rows, so none is cut at
    // the seam.
    const float row = std::floor(at.y / kHigh), shift = std::fmod(row, 2.0f) * kLong / 2;
    // Measured from the middle of the road, so the rows follow its bends. The 2000 keeps the stone
    // numbers positive over the whole width.
    const float along = at.x - Middle(at.y) + 2000 + shift, stone = std::floor(along / kLong);
    const Vec2 place{along - (stone + 0.5f) * kLong, at.y - (row + 0.5f) * kHigh};
    Color face = Lerp(Rgb(0x8a86a8), Rgb(0xb8a8bc), HashNoise(int(stone), int(row), 2));
    face = Lerp(face, Rgb(0xe4ccd0), 0.4f * Ease(2, 12, place.y));
    // Each stone fills 42 by 27 pixels of its 48 by 32, and the dark rest is the joint. Adding 1
    // softens the edge over a pixel.
    return Lerp(face, Rgb(0x4c4a74), Clamp01(outlines::Box(place, {21, 13.5f}, 7) + 1));
}

void PaintRoad(Painting& p, std::string_view) {
    p.FillAll([](Vec2 at) {
        // The noise moves the edge by up to about 5 pixels either way, so that the road has an
        // uneven border.
        const float away = FromMiddle(at) + 10 * (Around(at, 40, 40, 3) - 0.5f);
        Color grass = Lerp(Rgb(0x34406a), Rgb(0x54627e), Around(at, 190, 120, 5));
        grass = Lerp(grass, Rgb(0x6c7a8a), 0.5f * Clamp01(Around(at, 7, 15, 9) * 3 - 1.9f));
        // Darkens the grass beside the stones, most of all at 74 pixels from the middle and no
        // longer at 130.
        grass = Lerp(grass, Rgb(0x1c244c), 0.55f * Ease(130, 74, away));
        // Stones are computed only within 76 pixels, and they fade into the grass over the last 8.
        return away > 76 ? grass : Lerp(Setts(at), grass, Ease(68, 76, away));
    });
}

void PaintLight(Painting& p, std::string_view) {
    p.FillAll([](Vec2 at) {
        const float away = FromMiddle(at);
        // A narrow glow on top of a wide one. Their strengths add up to 0.5 within 40 pixels of
        // the middle; beyond 84 only the wide one is left, and it ends at 230.
        return Rgb(0xffb45a, 0.3f * Ease(84, 40, away) + 0.2f * Ease(230, 50, away));
    });
}

// The height of both road pictures has to equal kStretch, and half their width the 540 in Middle,
// or the pieces would no longer join and the road would be off centre.
PAINTED({"league", 440, 440, PaintLeague}, {"road", 1080, 800, PaintRoad}, {"road_light", 1080, 800, PaintLight})

}  // namespace league_art
}  // namespace game
