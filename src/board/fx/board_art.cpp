// Paints the cells of the board and all blocks except those of the elements.
//
//   painted:block,rock      also cracked_rock, ice, cracked_ice, heart, coin, gem, joker, drained, danger
//   painted:cell            also painted:cell,danger; without upper and lower edges, as the cells of a column join

#include <cmath>
#include <utility>

#include "engine/draw/painting.h"
#include "engine/draw/picture_look.h"

namespace game {
namespace {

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

// ---- Rock ----

float Stone(Vec2 at) {
    // Like the other outlines here, negative inside, 0 on the edge and positive outside. The sine
    // makes the edge wavy; a whole number of waves, five, lets them join where atan2 jumps from pi
    // to -pi.
    return outlines::Box(at, {0.84f, 0.82f}, 0.3f) + 0.035f * std::sin(std::atan2(at.y, at.x) * 5 + 1);
}

// Divides the area into irregular facets. Returns roughly how far `at` is from the border of its facet, and the facet's
// index.
std::pair<float, int> Face(Vec2 at, int faces, int seed) {
    float nearest = 9, next = 9;
    int face = 0;
    for (int i = 0; i < faces; ++i) {
        // The centres depend only on the index and the seed, so every pixel sees the same facets.
        const Vec2 middle{HashNoise(i, 1, seed) * 1.7f - 0.85f, HashNoise(i, 2, seed) * 1.7f - 0.85f};
        const float distance = engine::Length(at - middle);
        if (distance < nearest) {
            // The former nearest becomes the runner-up. Distances of 0.5, 0.3 and 0.4 end as
            // nearest 0.3 and next 0.4, which returns 0.1 and facet 1.
            next = std::exchange(nearest, distance);
            face = i;
        } else {
            next = std::min(next, distance);
        }
    }
    // The gap is 0 where two centres are equally near, which is the border, and grows towards the
    // middle of a facet.
    return {next - nearest, face};
}

void PaintRock(Painting& p, bool is_cracked) {
    p.Shadow(Stone, {.drop = 0.07f});
    p.Solid(Stone, {.top = Rgb(0xb0b4ca), .bottom = Rgb(0x5a5e7e), .rim = Rgb(0x262840), .bevel = 0.2f, .gloss = 0});
    p.FillAll([=](Vec2 at) {
        const auto [border, face] = Face(at, 8, 3);
        // The facets fade in between 0.05 and 0.14 inside the edge, which leaves the rim clear.
        // The tone of a facet makes it lighter above 0 and darker below: 0.3 is white at 15%
        // opacity.
        const float inside = Ease(-0.05f, -0.14f, Stone(at)), tone = HashNoise(face, 7) - 0.5f;
        const float groove = Ease(0.045f, 0.01f, border);
        if (groove > 0.1f) return Color(0.1f, 0.1f, 0.2f, groove * 0.55f * inside);
        return tone > 0 ? Color(1, 1, 1, tone * 0.5f * inside) : Color(0, 0, 0.1f, -tone * 0.5f * inside);
    });
    if (!is_cracked) return;
    p.FillAll([](Vec2 at) {
        // Shifting the point by sine waves bends the cracks. Another number of facets and another
        // seed keep them from following the grooves.
        const float border = Face(at + Vec2{0.06f * std::sin(at.y * 9), 0.06f * std::sin(at.x * 8)}, 5, 11).first;
        return Color(0.03f, 0.02f, 0.1f, Ease(0.11f, 0.05f, border) * Ease(-0.02f, -0.05f, Stone(at)) * 0.95f);
    });
}

// ---- Ice: the block inside shows through ----

void PaintIce(Painting& p, bool is_cracked) {
    const auto pane = [](Vec2 at) { return outlines::Box(at, {0.94f, 0.94f}, 0.22f); };
    p.FillAll([=](Vec2 at) {
        const float away = pane(at), lean = at.x + at.y * 0.7f;
        // Two diagonal streaks, a wide one and a narrow one, each along a line where `lean` is
        // constant.
        const float gleam = Ease(0.09f, 0.07f, std::abs(lean + 0.34f)) + Ease(0.035f, 0.02f, std::abs(lean + 0.12f));
        const float rim = Ease(-0.17f, -0.03f, away), frost = Ease(0.5f, 1.3f, engine::Length(at));
        // Softens the edge over 1/90 of a unit: 1 at 1/180 inside, 0.5 on the edge, 0 at 1/180
        // outside.
        const float cover = engine::Clamp01(0.5f - away * 90);
        // The low base of 0.26 keeps the middle see-through. The sums may exceed 1, so both are
        // clamped before use.
        float solid = 0.26f + 0.6f * rim + 0.45f * gleam + 0.35f * frost, white = rim + gleam;
        if (is_cracked) {
            const float crack = Ease(0.06f, 0.015f, Face(at, 7, 5).first);
            solid += crack * 0.8f;
            white += crack;
        }
        return Lerp(Rgb(0xa6e6ff), Color(1, 1, 1), engine::Clamp01(white)).WithAlpha(cover * engine::Clamp01(solid));
    });
}

// ---- Healing, currency, jokers and others ----

float Heart(Vec2 at) {
    // Mirrors the left half onto the right, and moves the tip to the origin. The results are
    // multiplied by 1.42 to undo the scaling.
    at = Vec2{std::abs(at.x), at.y + 0.74f} * (1 / 1.42f);
    // Beyond this diagonal the edge is the round lobe, a circle around (0.25, 0.75).
    if (at.x + at.y > 1) return (engine::Length(at - Vec2{0.25f, 0.75f}) - 0.35355f) * 1.42f;
    // Elsewhere the nearest edge point is the notch at (0, 1) or a point on the straight side x =
    // y, which starts at the tip.
    const float lower = std::max(at.x + at.y, 0.0f) * 0.5f;
    const Vec2 to_notch = at - Vec2{0, 1}, to_tip = at - Vec2{lower, lower};
    const float away = std::sqrt(std::min(engine::Dot(to_notch, to_notch), engine::Dot(to_tip, to_tip)));
    // Above the side, x < y makes the distance negative. The point (0, 0) becomes (0, 0.52) and
    // gives about -0.52, well inside.
    return std::copysign(away, at.x - at.y) * 1.42f;
}

// Taking 0.1 from the heart's distance widens it by that much. In the symbols, std::min joins two
// shapes into one.
const Painting::Stone kThings[] = {
    {"heart", [](Vec2 at) { return Heart(at) - 0.1f; }, Rgb(0xff9cc8), Rgb(0xe0347c), Rgb(0x7a0f46),
     [](Vec2 at) {
         at.y -= 0.06f;
         return std::min(outlines::Box(at, {0.36f, 0.12f}, 0.05f), outlines::Box(at, {0.12f, 0.36f}, 0.05f));
     },
     Rgb(0xffffff), Rgb(0xffd8e8)},
    {"coin", [](Vec2 at) { return outlines::Circle(at, 0.82f); }, Rgb(0xffd95e), Rgb(0xc97a14), Rgb(0x7a4208),
     [](Vec2 at) {
         // The absolute distance to a circle, less 0.03, is a ring 0.06 wide.
         const float ring = std::abs(outlines::Circle(at, 0.6f)) - 0.03f;
         return std::min(ring, outlines::Star(at, 5, 0.42f, 3, 0.04f));
     },
     Rgb(0xfffbe0), Rgb(0xffd04a)},
    {"gem", [](Vec2 at) { return outlines::Regular(Turned(at, 22.5f), 8, 0.92f, 0.08f); }, Rgb(0x8ffff0), Rgb(0x109ab0),
     Rgb(0x064458), [](Vec2 at) { return outlines::Regular(Turned(at, 22.5f), 8, 0.5f, 0.04f); }, Rgb(0xf0ffff),
     Rgb(0x8af0f0)},
    {"drained", [](Vec2 at) { return outlines::Circle(at, 0.78f); }, Rgb(0x8a8fa8), Rgb(0x474c66), Rgb(0x20233a),
     [](Vec2 at) { return std::abs(outlines::Circle(at, 0.4f)) - 0.05f; }, Rgb(0xb4b8cc), Rgb(0x8a8fa8)},
    {"danger", [](Vec2 at) { return outlines::Star(at, 9, 0.96f, 3.6f, 0.08f); }, Rgb(0xff5a6a), Rgb(0x8a0f3c),
     Rgb(0x3a0420),
     [](Vec2 at) {
         const float stroke = outlines::Segment(at, {0, 0.36f}, {0, -0.06f}, 0.1f);
         return std::min(stroke, outlines::Circle(at + Vec2{0, 0.36f}, 0.11f));
     },
     Rgb(0xffffff), Rgb(0xffd0c8)},
};

// A joker shows all colours at once.
void PaintJoker(Painting& p) {
    const Outline body = [](Vec2 at) { return outlines::Regular(at, 5, 0.94f, 0.2f); };
    p.Shadow(body, {.drop = 0.07f});
    p.Solid(body, {.top = Rgb(0xffffff), .bottom = Rgb(0xd8d0f0), .rim = Rgb(0x3a2a70), .gloss = 0});
    p.FillAll([=](Vec2 at) {
        // With x before y, the angle is 0 at the top and 90 at the right. At the bottom 180 and
        // -180 meet, which is the same hue.
        const float turn = std::atan2(at.x, at.y) * 180 / engine::kPi, inside = Ease(-0.04f, -0.1f, body(at));
        return engine::TurnedHue(Rgb(0xff4a3a), turn).WithAlpha(inside * Ease(0.1f, 0.5f, engine::Length(at)) * 0.85f);
    });
    const Outline star = [](Vec2 at) { return outlines::Star(at, 4, 0.46f, 2.6f, 0.04f); };
    p.Shadow(star, {.drop = 0.04f, .blur = 0.08f});
    p.Solid(star, {.top = Rgb(0xffffff), .bottom = Rgb(0xfff0d0), .rim = Rgb(0xd0a8ff), .bevel = 0.1f, .gloss = 0});
}

// The endings are tested first, so a name in kThings must not end in "rock" or "ice". An unknown
// kind paints nothing.
void PaintBlock(Painting& p, std::string_view kind) {
    p.MeasureFromCenter();
    if (kind.ends_with("rock")) return PaintRock(p, kind.starts_with("cracked"));
    if (kind.ends_with("ice")) return PaintIce(p, kind.starts_with("cracked"));
    if (kind == "joker") return PaintJoker(p);
    for (const Painting::Stone& thing : kThings)
        if (thing.name == kind) p.Set(thing);
}

// ---- Cells ----

void PaintCell(Painting& p, std::string_view kind) {
    // Cells don't call MeasureFromCenter: x runs from 0 to the width here, unlike in blocks.
    const float width = float(p.Width());
    const Color color = kind == "danger" ? Rgb(0x5a1a44, 0.85f) : Rgb(0x0c1338, 0.78f);
    p.FillAll([=](Vec2 at) {
        const float from_edge = std::min(at.x, width - at.x);
        const Color lit = Lerp(color, Color(1, 1, 1, color.a), Ease(7, 4, from_edge) * 0.07f);
        // Transparent up to 3 from the side and full from 4 on; the light line above fades out
        // between 4 and 7.
        return lit.WithAlpha(color.a * engine::Clamp01(from_edge - 3));
    });
}

PAINTED({"block", 180, 180, PaintBlock}, {"cell", 134, 134, PaintCell})

}  // namespace
}  // namespace game
