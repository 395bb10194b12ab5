// Pictures of the things that stand in the land of the map. The part of a name after the comma chooses shape and
// colours, so that each chapter has its own light: "painted:fir,2/7d9a58/3c6254/213a4c/e08a4a" is the second fir, with
// its colours in the light, in the middle, in the shade, and at the rim.
//
//   fir crown bush rock boulder tuft reeds flowers mushrooms      a shape, and up to four colours
//   house hill                                                    a house with windows, a hill with drawers
//   lamp_post paper_lantern boat pole signpost                    colours: of the light, or the wood

#include <array>

#include "engine/base/colors.h"
#include "engine/base/text.h"
#include "engine/draw/painting.h"

namespace game {
namespace {

using engine::Clamp01;
using engine::Color;
using engine::HashNoise;
using engine::Lerp;
using engine::Oval;
using engine::Painting;
using engine::Polygon;
using engine::Rgb;
using engine::SmoothNoise;
using engine::Vec2;

// What a painter reads from the name: a seed, then up to four colours in the order of the members.
// Parts that are missing keep the values given here. The seed feeds the noise, so the same name
// gives the same shape again.
struct Look {
    int seed = 1;
    Color light = Rgb(0x7d9a58), middle = Rgb(0x3c6254), dark = Rgb(0x213a4c), rim = Rgb(0xe08a4a);

    explicit Look(std::string_view which) {
        // Empty parts are dropped and leave no gap: in "2//3c6254" the colour becomes `light`, not
        // `middle`.
        const auto parts = engine::Split(which, '/', engine::Empty::Drop);
        if (!parts.empty()) seed = engine::ParseNumber<int>(parts[0]).value_or(1);
        const std::array colors{&light, &middle, &dark, &rim};
        // Parts after the fourth colour are ignored. A colour that can't be read becomes a default
        // Color, not the value set above.
        for (size_t i = 1; i < std::min(parts.size(), colors.size() + 1); ++i)
            *colors[i - 1] = engine::ParseColor("#" + std::string(parts[i])).value_or(Color());
    }
    // Returns the colour for a brightness from 0 to 1.
    Color At(float lit) const { return lit < 0.5f ? Lerp(dark, middle, lit * 2) : Lerp(middle, light, lit * 2 - 1); }
};

// ---- Trees and bushes ----

constexpr uint32_t kTrunk = 0x4a3040, kTrunkShade = 0x2a1c30;

// Paints the trunk, then six tiers from the bottom to the top, so that each tier covers the tip of
// the one below.
void PaintFir(Painting& p, std::string_view which) {
    const Look look(which);
    constexpr float kMiddle = 130;
    constexpr int kTiers = 6;
    p.Fill({{kMiddle - 12, 4}, {kMiddle - 8, 90}, {kMiddle + 8, 90}, {kMiddle + 12, 4}},
           {Rgb(kTrunk), Rgb(kTrunkShade)});
    for (int tier = 0; tier < kTiers; ++tier) {
        // The lowest tier has its foot at 46, reaches 120 to each side and has its tip at 196. For
        // the highest these are about 288, 43 and 404, which stays inside the picture's height of
        // 430.
        const float height = float(tier) / kTiers, foot = 46 + height * 290, half = 116 * (1 - height * 0.8f) + 4;
        const float tip = foot + 150 - height * 40;
        Polygon branches{{kMiddle, tip}};
        // The number is even, from 18 down to 8, so both outer ends fall on an even tooth and hang
        // low.
        const int teeth = 2 * (9 - tier);
        for (int tooth = 0; tooth <= teeth; ++tooth) {
            const float across = float(tooth) / float(teeth) * 2 - 1;
            // The branches sink towards their ends, by 22 on the lowest tier and by about 13 on
            // the highest.
            const float droop = -22 * std::pow(std::abs(across), 1.6f) * (1 - height * 0.5f);
            // Runs from right to left along the lower edge. Odd teeth are lifted by 13, which
            // makes the jagged line, and the noise keeps it from looking regular.
            branches.push_back({kMiddle - across * half, foot + droop + (tooth % 2 ? 13.0f : 0.0f) +
                                                             8 * (HashNoise(tooth, tier, look.seed) - 0.5f)});
        }
        p.Fill(branches, [=](Vec2 at) {
            const float side = Clamp01((at.x - kMiddle + half) / (2 * half)),
                        up = Clamp01((at.y - foot + 20) / (tip - foot));
            Color color = Lerp(look.middle, look.dark, side * 1.1f - 0.05f);
            color = Lerp(color, look.light, Clamp01((1 - side) * 1.25f - 0.35f) * (1 - up * 0.7f));
            // Darkens each tier towards its tip, where the next one hangs over it, so that the
            // lighter foot of that one stands out.
            color = Times(color, 1.08f - 0.42f * up + 0.16f * (SmoothNoise(at.x / 5, at.y / 9, look.seed) - 0.5f));
            // The rim light follows the slanting left edge, which moves inwards as `up` grows, and
            // fades out within 14 units of it.
            return Lit(color, look.rim, 0.5f * Clamp01(1 - (at.x - kMiddle + half * (1 - up)) / 14));
        });
    }
}

// A round heap of leaves, lit from the upper left.
void PaintLeaves(Painting& p, const Look& look, Vec2 at, float radius, int seed, float lit_from, float rim) {
    p.Fill(Oval(at, radius, radius * 0.87f, 0.17f, seed), [=](Vec2 place) {
        const Vec2 from = (place - at) / radius;
        // The middle of a heap gets 0.45, and its upper left edge comes close to 1. `lit_from`
        // then scales the whole heap, which lets callers darken those that lie low or to the
        // right.
        const float lit = Clamp01(0.45f - from.x * 0.39f + from.y * 0.5f) * lit_from;
        const Color color = Times(look.At(lit), 0.93f + 0.2f * (SmoothNoise(place.x / 6, place.y / 6, seed) - 0.3f));
        // The threshold of 0.62 limits the rim light to the upper left edge: at (-0.7, 0.6) about
        // 0.23 is left, in the middle nothing. A `rim` of 0 turns it off.
        return Lit(color, look.rim, Clamp01(from.y * 0.6f - from.x * 0.7f - 0.62f) * rim);
    });
}

void PaintCrown(Painting& p, std::string_view which) {
    const Look look(which);
    // The crown takes its measures from the size of the picture, so it grows with the size listed
    // at the end.
    const float width = float(p.Width()), height = float(p.Height()), middle = width / 2, base = height * 0.32f;
    p.Fill({{middle - 17, 4}, {middle - 10, base + 60}, {middle + 10, base + 60}, {middle + 19, 4}},
           {Rgb(0x5a3b40), Rgb(0x2c1e30)});
    struct Heap {
        Vec2 at;
        float radius;
    };
    std::vector<Heap> heaps;
    for (int i = 0; i < 26; ++i) {
        // The square root spreads the heaps evenly over the disc; without it they would crowd
        // around the middle.
        const float angle = HashNoise(i, 1, look.seed) * 2 * engine::kPi, out = std::sqrt(HashNoise(i, 2, look.seed));
        heaps.push_back(
            {{middle + std::cos(angle) * out * width * 0.32f, height * (0.62f + std::sin(angle) * out * 0.23f)},
             width * (0.12f + 0.07f * HashNoise(i, 3, look.seed))});
    }
    // Low heaps and those on the right come first, so the ones at the upper left, where the light
    // comes from, lie on top.
    std::ranges::sort(heaps, {}, [](const Heap& heap) { return heap.at.y * 0.8f - heap.at.x * 0.35f; });
    int number = look.seed;
    for (const Heap& heap : heaps) {
        // `high` rises from 0 at 36 % of the picture's height to 1 at 86 %. A heap at the top left
        // gets a brightness of up to 1.15, one at the bottom right only about 0.23 and no rim
        // light.
        const float high = Clamp01((heap.at.y / height - 0.36f) / 0.5f), side = Clamp01(heap.at.x / width);
        PaintLeaves(p, look, heap.at, heap.radius, ++number, (0.35f + 0.65f * high) * (1.15f - 0.5f * side),
                    high * 1.3f);
    }
}

void PaintBush(Painting& p, std::string_view which) {
    const Look look(which);
    // Each heap lies 5.5 higher than the one before and is brighter by 0.05, from y = 42 at 0.45
    // to y = 102.5 at 1. The later ones cover the earlier, so the bush grows lighter towards its
    // top.
    for (int i = 0; i < 12; ++i)
        PaintLeaves(p, look, {50 + 180 * HashNoise(i, 1, look.seed), std::min(42 + float(i) * 5.5f, 112.0f)},
                    30 + 18 * HashNoise(i, 2, look.seed), look.seed + i, 0.45f + 0.05f * float(i), 0);
}

// ---- Near the ground ----

void PaintStone(Painting& p, const Look& look, Vec2 at, Vec2 size, int seed) {
    // Nine corners, each shifted by up to 0.4. That is less than the step of about 0.7 between two
    // corners, so they keep their order and the edge doesn't cross itself.
    Polygon edge;
    for (int i = 0; i < 9; ++i) {
        const float angle = float(i) / 9 * 2 * engine::kPi + HashNoise(i, seed, 3) * 0.4f;
        // The lower side is cut off at 45 % of the height, which gives the stone a flat foot: the
        // large one of PaintRock ends at about y = 22.
        edge.push_back(at + Vec2{std::cos(angle) * size.x, std::max(std::sin(angle) * size.y, -size.y * 0.45f)});
    }
    p.Fill(edge, [=](Vec2 place) {
        const float rough =
            SmoothNoise(place.x / 34, place.y / 26, seed) + 0.25f * SmoothNoise(place.x / 5, place.y / 5, seed);
        const Vec2 from{(place.x - at.x) / size.x, (place.y - at.y) / size.y};
        return Lerp(look.dark, look.light, 0.5f - from.x * 0.35f + from.y * 0.4f + (rough - 0.6f) * 0.7f);
    });
}
void PaintRock(Painting& p, std::string_view which) {
    const Look look(which);
    // The small stone comes second because it lies in front. The next seed gives it another shape.
    PaintStone(p, look, {150, 60}, {96, 84}, look.seed);
    PaintStone(p, look, {70, 36}, {52, 42}, look.seed + 1);
}
// An upright boulder, with moss on top.
void PaintBoulder(Painting& p, std::string_view which) {
    const Look look(which);
    PaintStone(p, look, {110, 92}, {76, 190}, look.seed);
    // The moss follows an arc, from y = 246 at both ends to 266 in the middle. Its seeds don't
    // depend on the look, so the heaps have the same shape on every boulder.
    for (int i = 0; i < 7; ++i)
        PaintLeaves(p, look, {66 + 14 * float(i), 246 + 20 * std::sin(float(i) * 0.52f)}, 16, i, 0.8f, 0);
    PaintStone(p, look, {46, 26}, {40, 32}, look.seed + 2);
}

// Shared by tufts and reeds. The blades start within 70 units of the middle and reach 45 to 95 %
// of `high`.
void PaintBlades(Painting& p, const Look& look, int count, float high, bool cattails) {
    const float middle = float(p.Width()) / 2;
    for (int i = 0; i < count; ++i) {
        const float foot = middle - 70 + 140 * HashNoise(i, 1, look.seed);
        // Blades lean outwards, the more the further they stand from the middle: 60 to the right
        // means 21, give or take 20.
        const float lean = (foot - middle) * 0.35f + 40 * (HashNoise(i, 2, look.seed) - 0.5f);
        const float tall = high * (0.45f + 0.5f * HashNoise(i, 3, look.seed));
        // Halfway up, a blade has done only 30 % of its lean, so it bends mostly near the tip.
        const Vec2 tip{foot + lean, 4 + tall}, bend{foot + lean * 0.3f, 4 + tall * 0.55f};
        p.Fill({{foot - 3.5f, 3}, bend - Vec2{3.2f, 0}, tip, bend + Vec2{3.2f, 0}, {foot + 3.5f, 3}},
               {Lerp(look.dark, look.light, 0.6f + 0.6f * HashNoise(i, 4, look.seed)), look.dark});
        // Every fourth blade carries a cattail; with the 22 blades of the reeds that makes six.
        if (!cattails || i % 4 != 0) continue;
        p.Line(bend, tip + Vec2{0, 14}, 3, Rgb(0x6a5848));
        p.Fill(Oval(tip, 6, 21), {Rgb(0x9a5a3c), Rgb(0x54302e)});
    }
}
void PaintTuft(Painting& p, std::string_view which) {
    PaintBlades(p, Look(which), 26, float(p.Height()) - 8, false);
}
void PaintReeds(Painting& p, std::string_view which) {
    PaintBlades(p, Look(which), 22, float(p.Height()) - 8, true);
}

// Colours: petals, leaves, shade of the leaves, and centre.
void PaintFlowers(Painting& p, std::string_view which) {
    const Look look(which);
    // The leaves are painted before the flowers, so that they never cover a petal.
    for (int i = 0; i < 24; ++i) {
        const float foot = 20 + 220 * HashNoise(i, 1, look.seed), tall = 26 + 70 * HashNoise(i, 3, look.seed);
        p.Fill({{foot - 3, 3}, {foot + 8 * (HashNoise(i, 2, look.seed) - 0.5f), tall}, {foot + 3, 3}},
               {look.middle, look.dark});
    }
    for (int i = 0; i < 9; ++i) {
        const Vec2 at{26 + 208 * HashNoise(i, 11, look.seed), 40 + 72 * HashNoise(i, 13, look.seed)};
        // The stem ends in the middle of the flower, where petals and centre then hide its end.
        p.Line({at.x, 4}, at, 2.4f, look.dark);
        for (int petal = 0; petal < 5; ++petal) {
            // The petals stand a fifth of a turn apart, and the whole flower is turned by an angle
            // of its own.
            const float angle = float(petal) * 2 * engine::kPi / 5 + HashNoise(i, 5, look.seed);
            p.Fill(Oval(at + Vec2{std::cos(angle) * 7, std::sin(angle) * 5.5f}, 6.4f, 5),
                   Lerp(look.light, Color(), 0.25f * HashNoise(petal, i, 7)));
        }
        p.Fill(Oval(at, 3.6f, 3.2f), look.rim);
    }
}

// Colours: caps, their spots, and stems.
void PaintMushrooms(Painting& p, std::string_view which) {
    const Look look(which);
    // The caps stand 40 apart while each reaches 24 to 46 to both sides, so neighbours can
    // overlap; the ones further right lie in front.
    for (int i = 0; i < 5; ++i) {
        const float size = 24 + 22 * HashNoise(i, 1, look.seed);
        const Vec2 cap{36 + 40 * float(i), 12 + size * 0.9f + 24 * HashNoise(i, 2, look.seed)};
        p.Fill({{cap.x - size * 0.24f, 4},
                {cap.x - size * 0.16f, cap.y},
                {cap.x + size * 0.16f, cap.y},
                {cap.x + size * 0.24f, 4}},
               {Times(look.dark, 1.2f), Times(look.dark, 0.7f)});
        Polygon dome;
        for (int k = 0; k <= 16; ++k) {
            const float angle = float(k) / 16 * engine::kPi;
            // A half circle from right to left. It is lowered by 4, so that the cap covers the
            // upper end of the stem, which was painted before it.
            dome.push_back(cap + Vec2{std::cos(angle) * size, std::sin(angle) * size * 0.82f - 4});
        }
        p.Fill(dome, [=](Vec2 at) {
            const Vec2 from = (at - cap) / size;
            return Lerp(Times(look.light, 0.5f), Times(look.light, 1.15f), 0.5f - from.x * 0.5f + from.y * 0.5f);
        });
        // The middle spot sits higher than the other two, at 0.52 instead of 0.3 of the size, as
        // the dome curves.
        for (int spot = 0; spot < 3; ++spot)
            p.Dab(cap + Vec2{(float(spot) - 1) * size * 0.5f, size * (0.3f + 0.22f * float(spot == 1))}, size * 0.13f,
                  look.middle, 0.7f);
    }
}

// ---- Houses and other things that people have made ----

// Colours: walls, roof, dark parts, and the light inside.
void PaintHouse(Painting& p, std::string_view which) {
    const Look look(which);
    // Seeds vary the house between 190 and 240 in width and 130 and 200 in wall height, around the
    // middle at x = 170. At the most, the ridge lies at 350 and the chimney ends at 406, just
    // inside the picture's 420.
    const float width = 190 + 50 * HashNoise(look.seed, 1), wall = 130 + 70 * HashNoise(look.seed, 2);
    const float left = 170 - width / 2, right = left + width, lean = 8 * (HashNoise(look.seed, 3) - 0.5f);
    const float ridge = wall + 110 + 40 * HashNoise(look.seed, 4),
                chimney = left + width * (look.seed % 2 ? 0.72f : 0.2f);
    // The chimney comes before the roof, which hides its lower part.
    p.Box({chimney, wall + 40, 30, ridge - wall + 10}, {Times(look.middle, 0.9f), look.dark});
    p.Box({chimney - 5, ridge + 44, 40, 12}, {look.middle, look.dark});
    p.Fill({{left, 4}, {left + lean, wall + 6}, {right + lean, wall + 6}, {right, 4}}, [=](Vec2 at) {
        // A dark joint, a little under 3 units thick, in every 24 units of the wall.
        const float boards = std::abs(engine::Wrap(at.y, 24) - 12) < 1.4f ? 0.82f : 1.0f;
        const float side = 1.1f - 0.4f * (at.x - left) / width;
        return Times(look.light, boards * side * (0.94f + 0.12f * SmoothNoise(at.x / 9, at.y / 4, look.seed)));
    });
    p.Fill({{left - 22, wall - 6},
            {left + width * 0.28f + lean, ridge},
            {right - width * 0.28f + lean, ridge},
            {right + 22, wall - 6}},
           [=](Vec2 at) {
               // `row` rises from 0 to 1 within each course of 15 units, so every course is
               // darkest at its lower edge. `tile` gives each piece of 13 by 15 its own
               // brightness.
               const float row = engine::Wrap(at.y, 15) / 15,
                           tile = HashNoise(int(at.x / 13), int(at.y / 15), look.seed);
               return Times(look.middle,
                            (0.72f + 0.3f * row) * (0.86f + 0.24f * tile) * (1.12f - 0.4f * (at.x - left) / width));
           });
    const auto window = [&](float x, float y, float wide, float high) {
        // The glow goes first; frame, pane and bars are then painted over it.
        p.Shine({x + wide / 2, y + high / 2}, wide * 1.9f, look.rim.WithAlpha(0.55f));
        p.Box({x - 5, y - 5, wide + 10, high + 10}, look.dark);
        p.Box({x, y, wide, high}, {Lerp(look.rim, Color(), 0.6f), look.rim});
        p.Box({x + wide / 2 - 2, y, 4, high}, look.dark);
        p.Box({x, y + high / 2 - 2, wide, 4}, look.dark);
    };
    // The windows are placed by the height of the wall. With the lowest wall of 130, the frame of
    // the right one ends at 123.8, just below the roof's edge at 124, so higher or taller windows
    // would run into the roof.
    window(left + width * 0.14f, wall * 0.5f, 40, 46);
    window(left + width * 0.62f, wall * 0.56f, 40, 46);
    p.Box({left + width * 0.4f, 4, 40, 78}, {Times(look.dark, 1.5f), look.dark});
    p.Dab({left + width * 0.4f + 31, 42}, 4, look.rim, 0.8f);
}

// A hill with drawers. Colours: grass, wood, dark parts, and handles.
void PaintHill(Painting& p, std::string_view which) {
    const Look look(which);
    const Vec2 foot{190, 0};
    Polygon dome;
    for (int i = 0; i <= 32; ++i) {
        // Rounding can make the sine slightly negative at the end of the half circle, and a
        // fractional power of a negative number is not a number. The limit prevents that.
        const float angle = float(i) / 32 * engine::kPi, high = std::max(std::sin(angle), 0.0f);
        // The power of 0.8 makes the sides steeper and the top broader than a plain half circle,
        // which leaves room for the upper drawers.
        dome.push_back(foot + Vec2{std::cos(angle) * 182, 8 + std::pow(high, 0.8f) * 232});
    }
    p.Fill(dome, [=](Vec2 at) {
        const float lit = 0.55f - (at.x - foot.x) / 420 + at.y / 520;
        return Times(Lerp(Times(look.light, 0.45f), Times(look.light, 1.15f), lit),
                     0.9f + 0.2f * SmoothNoise(at.x / 8, at.y / 6, look.seed));
    });
    for (int row = 0; row < 3; ++row) {
        // An even seed gives 3, 2 and 1 drawers from the bottom up, an odd one 3, 3 and 2.
        const int count = 3 - row + look.seed % 2 * (row == 0 ? 0 : 1);
        const float wide = 64, high = 42, low = 26 + 62 * float(row);
        for (int i = 0; i < count; ++i) {
            // Centres the row: drawers are 78 apart, and the 7 is half of the gap. Three of them
            // start at 80, 158 and 236. Where the sum is divisible by four, the front moves right
            // and down by 7 while its dark frame stays, so the drawer looks open.
            const float left = foot.x + (float(i) - float(count) / 2) * (wide + 14) + 7,
                        out = (look.seed + i + row) % 4 == 0 ? 7 : 0;
            p.Box({left - 4, low - 4, wide + 8, high + 8}, look.dark);
            p.Box({left + out, low - out, wide, high}, {Times(look.middle, 1.15f), Times(look.middle, 0.75f)});
            p.Box({left + out + 16, low - out + 24, wide - 32, 11}, Lerp(look.middle, Color(), 0.7f));
            p.Dab({left + out + wide / 2, low - out + 13}, 6, look.rim, 0.7f);
        }
    }
    for (int i = 0; i < 40; ++i) {
        // Keeping away from both ends of the half circle keeps the sine positive for the power
        // below.
        const float angle = (0.05f + 0.9f * HashNoise(i, 6, look.seed)) * engine::kPi;
        // The dome's curve, but 4 units further in, so that the blades have their roots on the
        // hill.
        const Vec2 at = foot + Vec2{std::cos(angle) * 178, 4 + std::pow(std::sin(angle), 0.8f) * 228};
        p.Fill({at - Vec2{4, 0}, at + Vec2{5 * HashNoise(i, 7) - 2, 16 + 10 * HashNoise(i, 8)}, at + Vec2{4, 0}},
               {Times(look.light, 1.25f), Times(look.light, 0.8f)});
    }
}

void PaintLampPost(Painting& p, std::string_view which) {
    const Look look(which);
    const Color iron = Rgb(0x5a3c40), shade = Rgb(0x2c1d2c);
    p.Fill({{52, 4}, {55, 262}, {63, 262}, {66, 4}}, {Rgb(0x6a4a48), shade});
    // The arm leaves the post near its top, and the hook below carries the lantern down from the
    // arm's end.
    p.Line({58, 252}, {92, 272}, 7, 5, Rgb(0x4e3438));
    p.Line({90, 272}, {90, 246}, 2.5f, shade);
    // The glass must come before roof, base and bars: they overlap its edges by about 2 units and
    // cover the joints.
    p.Fill({{76, 196}, {73, 238}, {107, 238}, {104, 196}}, {Lerp(look.light, Color(), 0.55f), look.light});
    p.Fill({{70, 236}, {90, 256}, {110, 236}}, {iron, shade});
    p.Box({73, 190, 34, 8}, {iron, shade});
    for (const float x : {75.0f, 89.0f, 103.0f}) p.Box({x, 196, 2.6f, 41}, {iron, shade});
}

void PaintPaperLantern(Painting& p, std::string_view which) {
    const Look look(which);
    p.Fill({{18, 8}, {10, 24}, {110, 24}, {102, 8}}, {Rgb(0x8a5638), Rgb(0x4a2c30)});
    p.Fill({{20, 24}, {14, 118}, {106, 118}, {100, 24}}, [=](Vec2 at) {
        // Brightest at (60, 52), below the middle of the paper, and fading to a deeper orange
        // about 70 units away.
        return Lerp(Rgb(0xfff6d0), Lerp(look.light, Rgb(0xd8641e), 0.55f), Distance(at, Vec2{60, 52}) / 70);
    });
    for (const float x : {18.0f, 59.0f, 100.0f})
        p.Line({x + (60 - x) * 0.04f, 24}, {x - (60 - x) * 0.06f, 118}, 3, Rgb(0x9a4a20, 0.6f));
    p.Fill({{12, 116}, {14, 126}, {106, 126}, {108, 116}}, {Rgb(0xd8843a), Rgb(0x9a4a20)});
}

// Colours: wood, inside, and dark parts.
void PaintBoat(Painting& p, std::string_view which) {
    const Look look(which);
    const float lean = look.seed % 2 ? 0.0f : 14.0f;  // every other boat is tilted
    // The inside is painted first; the hull then covers its lower part, and the lines of the upper
    // edge cover the seam.
    p.Fill({{14, 74 + lean}, {60, 84}, {250, 84}, {306, 84 - lean}, {262, 60}, {60, 60}},
           {look.dark, Times(look.middle, 0.7f)});
    p.Fill({{14, 74 + lean}, {60, 62}, {262, 62}, {306, 84 - lean}, {262, 10}, {74, 10}}, [=](Vec2 at) {
        // The boards are 16 wide with a dark joint, and sink very slightly towards the right.
        const float board = std::abs(engine::Wrap(at.y + at.x * 0.02f, 16) - 8) < 1.3f ? 0.7f : 1.0f;
        return Times(look.light, board * (1.15f - 0.5f * at.x / 320) * (0.6f + at.y / 110));
    });
    // These three lines follow the upper corners of the hull, with the same `lean` at both ends.
    // Change them together with the hull.
    p.Line({16, 74 + lean}, {62, 62}, 6, look.middle);
    p.Line({60, 62}, {262, 62}, 6, look.middle);
    p.Line({260, 62}, {304, 84 - lean}, 6, look.middle);
    p.Box({120, 62, 24, 18}, {look.light, look.dark});
    p.Line({150, 66}, {236, 128}, 5, 4, look.middle);
    p.Fill({{228, 116}, {240, 142}, {254, 136}, {242, 112}}, {look.light, look.middle});
}

// Mooring posts in the water.
void PaintPole(Painting& p, std::string_view which) {
    const Look look(which);
    for (int i = 0; i < 3; ++i) {
        // The posts stand at x = 16, 42 and 68 and are 96 to 136 high. Below y = 26 they are
        // darker, where the water is.
        const float x = 16 + 26 * float(i), high = 96 + 40 * HashNoise(i, 1, look.seed);
        p.Fill({{x, 2}, {x + 2, high}, {x + 16, high}, {x + 18, 2}},
               [=](Vec2 at) { return Times(Lerp(look.light, look.dark, (at.x - x) / 18), at.y < 26 ? 0.6f : 1); });
        p.Fill(Oval({x + 9, high}, 8, 4), Times(look.light, 1.2f));
    }
    // Runs across all three posts, so it has to be painted after them.
    p.Line({18, 62}, {86, 54}, 6, Rgb(0xcfae7a));
}

void PaintSignpost(Painting& p, std::string_view which) {
    const Look look(which);
    p.Fill({{92, 4}, {94, 236}, {108, 236}, {110, 4}}, {look.light, look.dark});
    // `way` must be 1 or -1: it mirrors the board about x = 100. With 1 the tip lies at 192 and
    // the blunt end at 38; with -1 they lie at 8 and 162.
    const auto board = [&](float low, float way) {
        const float tip = 100 + way * 92, end = 100 - way * 62;
        p.Fill({{end, low}, {end, low + 46}, {tip - way * 26, low + 46}, {tip, low + 23}, {tip - way * 26, low}},
               look.dark);
        // The lighter face lies inside the dark shape, which stays visible around it as an
        // outline.
        p.Fill({{end + way * 5, low + 5},
                {end + way * 5, low + 41},
                {tip - way * 28, low + 41},
                {tip - way * 8, low + 23},
                {tip - way * 28, low + 5}},
               {Times(look.light, 1.2f), look.middle});
        for (int i = 0; i < 3; ++i)
            p.Line({100 - way * 40 + way * 30 * float(i), low + 23}, {100 - way * 22 + way * 30 * float(i), low + 23},
                   6, look.dark);
    };
    board(168, 1);
    board(112, -1);
}

// Crown, tuft and reeds measure themselves by the size given here. The others use fixed
// coordinates, so a new size for them needs new numbers in their painters too.
PAINTED({"fir", 260, 430, PaintFir}, {"crown", 330, 360, PaintCrown}, {"bush", 280, 170, PaintBush},
        {"rock", 270, 170, PaintRock}, {"boulder", 220, 300, PaintBoulder}, {"tuft", 260, 130, PaintTuft},
        {"reeds", 260, 300, PaintReeds}, {"flowers", 260, 140, PaintFlowers}, {"mushrooms", 240, 150, PaintMushrooms},
        {"house", 340, 420, PaintHouse}, {"hill", 380, 270, PaintHill}, {"lamp_post", 120, 330, PaintLampPost},
        {"paper_lantern", 120, 140, PaintPaperLantern}, {"boat", 320, 150, PaintBoat}, {"pole", 100, 150, PaintPole},
        {"signpost", 200, 250, PaintSignpost})

}  // namespace
}  // namespace game
