// Pictures of small things on the water, on the meadows and in the air of the map, such as "painted:guest,swan". Also
// sheep, butterfly, daisy, maple, leaf, and sheet, a lost sheet of paper.

#include "engine/base/colors.h"
#include "engine/draw/painting.h"

namespace game {
namespace {

using engine::Oval;
using engine::Painting;
using engine::Polygon;
using engine::Rgb;
using engine::Vec2;

constexpr int kSize = 160;
// Outlines come from painting a shape in this ink first and then a smaller one in colour on top.
const engine::Color kInk = Rgb(0x30243c);

// Angles are counted in whole turns: 0 points right, 0.25 up.
Vec2 Around(Vec2 middle, float turn, float radius) {
    return middle + Vec2{std::cos(turn * 2 * engine::kPi), std::sin(turn * 2 * engine::kPi)} * radius;
}

void PaintSwan(Painting& p) {
    const engine::Ink white{Rgb(0xffffff), Rgb(0xb0bce0)};
    const Polygon neck{{46, 42}, {34, 66}, {44, 92}, {52, 112}, {42, 126}};
    // All ink comes before all white. Otherwise the outline of the neck would cut through the body
    // where they meet. The stroke of 27 leaves 4.5 of ink on each side of the white one of 18.
    p.Stroke(neck, 27, kInk, 0.9f);
    p.Fill({{106, 62}, {156, 86}, {142, 34}}, kInk);
    p.Fill(Oval({90, 42}, 58, 29), kInk);
    p.Fill({{26, 132}, {6, 118}, {30, 112}}, kInk);
    p.Fill(Oval({42, 124}, 19, 16), kInk);
    p.Stroke(neck, 18, white, 0.9f);
    p.Fill({{104, 56}, {147, 76}, {136, 36}}, white);
    p.Fill(Oval({90, 42}, 52, 23), white);
    p.Fill({{28, 127}, {11, 119}, {30, 116}}, {Rgb(0xffb050), Rgb(0xe07030)});
    // Painted after the beak, so that the head covers its base.
    p.Fill(Oval({42, 124}, 15, 12), white);
    p.Fill(Oval({37, 127}, 3, 3.5f), kInk);
    p.Fill(Oval({104, 48}, 30, 13), {Rgb(0xffffff), Rgb(0x98a6d4)});
}

void PaintSheep(Painting& p) {
    for (const float x : {58.0f, 76.0f, 108.0f, 124.0f}) p.Box({x, 6, 10, 34}, kInk);
    // The first pass paints all nine puffs in ink and 5 larger, the second paints them white. So
    // the ink remains only around the whole fleece, not between the puffs.
    for (const float more : {5.0f, 0.0f}) {
        for (int i = 0; i < 9; ++i) {
            const Vec2 at = Vec2{92, 68} + (Around({}, float(i) / 9, 1) * Vec2{38, 24});
            p.Fill(Oval(at, 22 + more, 20 + more),
                   more > 0 ? engine::Ink(kInk) : engine::Ink(Rgb(0xffffff), Rgb(0xc8c0d8)));
        }
    }
    // The white puffs form a ring that leaves the centre open. Without this oval, ink would show
    // there.
    p.Fill(Oval({92, 68}, 38, 25), {Rgb(0xfffcf4), Rgb(0xded4e4)});
    p.Fill(Oval({40, 80}, 23, 27), kInk);
    p.Fill(Oval({40, 80}, 18, 22), {Rgb(0x7a6480), Rgb(0x4c3a58)});
    p.Fill(Oval({44, 102}, 20, 12), {Rgb(0xffffff), Rgb(0xd8d0e0)});
    p.Fill(Oval({62, 86}, 12, 6), {Rgb(0x7a6480), Rgb(0x4c3a58)});
    p.Fill(Oval({35, 84}, 5, 6), Rgb(0xffffff));
    p.Fill(Oval({34, 83}, 2.6f, 3.4f), kInk);
}

void PaintButterfly(Painting& p) {
    // Mirrors everything at x = 80. The ink of the upper wing reaches just to the middle (38 - 38
    // = 0), so the second side doesn't cover the first.
    for (const float side : {-1.0f, 1.0f}) {
        const auto wing = [&](Vec2 at, float wide, float high, const engine::Ink& ink) {
            p.Fill(Oval({80 + side * at.x, at.y}, wide, high), ink);
        };
        wing({38, 100}, 38, 36, kInk);
        wing({30, 52}, 29, 28, kInk);
        wing({39, 101}, 32, 30, {Rgb(0xfff4c8), Rgb(0xf09a50)});
        wing({30, 52}, 23, 22, {Rgb(0xffc070), Rgb(0xd8603c)});
        wing({46, 108}, 11, 10, Rgb(0xfffbe8));
        wing({34, 50}, 8, 8, Rgb(0xfff0c0));
        p.Line({80, 112}, {80 + side * 22, 148}, 4, kInk);
    }
    // Comes last, to hide the seam between the wings and the feet of the feelers.
    p.Fill(Oval({80, 78}, 9, 42), kInk);
}

void PaintDaisy(Painting& p) {
    // Petals are 36 degrees apart and widen from 18 to 26. At their tips there are about 35 units
    // of arc for each, so gaps remain; the crowded inner ends vanish under the yellow middle.
    for (int i = 0; i < 10; ++i)
        p.Line({80, 80}, Around({80, 80}, float(i) / 10, 56), 18, 26, {Rgb(0xffffff), Rgb(0xdcd4ec)});
    p.Fill(Oval({80, 80}, 23, 23), {Rgb(0xffe070), Rgb(0xe89a30)});
}

void PaintMaple(Painting& p) {
    Polygon leaf;
    for (int i = 0; i < 22; ++i) {
        // Distances from the centre for steps 0 to 10, mostly alternating between tips and
        // notches. Steps 3 at i = 3 and i = 18 both use 28, at turns 0.393 and 0.107. The first
        // and the last point coincide at the top.
        constexpr float kOut[] = {70, 34, 50, 28, 62, 30, 46, 26, 44, 22, 20};
        const int step = i <= 10 ? i : 21 - i;  // the right half mirrors the left one
        leaf.push_back(Around({80, 84}, 0.25f + (i <= 10 ? 1.0f : -1.0f) * float(step) / 21, kOut[step]));
    }
    // The stalk comes before the leaf, which covers its upper end.
    p.Line({80, 60}, {86, 8}, 7, Rgb(0x8a4030));
    p.Fill(leaf, {Rgb(0xffc050), Rgb(0xd84a34)});
    for (const float turn : {0.25f, 0.08f, 0.42f}) p.Line({80, 66}, Around({80, 84}, turn, 44), 4, Rgb(0xffe0a0, 0.7f));
}

void PaintLeaf(Painting& p) {
    p.Fill({{20, 30}, {24, 74}, {58, 118}, {112, 138}, {142, 134}, {138, 92}, {108, 48}, {62, 24}},
           {Rgb(0xf0b048), Rgb(0xa8582c)});
    p.Line({8, 16}, {128, 122}, 8, 3, Rgb(0x7a3c28));
    for (const float way : {0.35f, 0.55f, 0.75f}) {
        // A point on the midrib, which runs from {8, 16} to {128, 122}. If the rib is moved, these
        // numbers must follow.
        const Vec2 at{8 + 120 * way, 16 + 106 * way};
        p.Line(at, at + Vec2{30, 4}, 3, Rgb(0x7a3c28, 0.6f));
        p.Line(at, at + Vec2{-2, 30}, 3, Rgb(0x7a3c28, 0.6f));
    }
}

void PaintSheet(Painting& p) {
    p.Fill({{24, 18}, {36, 146}, {112, 140}, {138, 112}, {128, 10}}, {Rgb(0xffffff), Rgb(0xd0cce0)});
    // The corner that is folded over: it shares the slanted edge of the sheet from {112, 140} to
    // {138, 112}.
    p.Fill({{112, 140}, {110, 114}, {138, 112}}, Rgb(0xa8a4c4));
    // Each line starts one unit further left than the one above, following the tilted edge, and
    // the last one is shorter, like the end of a paragraph.
    for (int line = 0; line < 5; ++line)
        p.Line({42 - float(line), 116 - 20 * float(line)}, {(line == 4 ? 84.0f : 112.0f), 112 - 20 * float(line)}, 6,
               Rgb(0x8a90b8));
}

void PaintGuest(Painting& p, std::string_view which) {
    static constexpr std::pair<std::string_view, void (*)(Painting&)> kAll[] = {
        {"swan", PaintSwan},   {"sheep", PaintSheep}, {"butterfly", PaintButterfly}, {"daisy", PaintDaisy},
        {"maple", PaintMaple}, {"leaf", PaintLeaf},   {"sheet", PaintSheet}};
    // A name that isn't in the table paints nothing, so the picture stays empty without an error.
    for (const auto& [name, paint] : kAll)
        if (which == name) return paint(p);
}

PAINTED({"guest", kSize, kSize, PaintGuest})

}  // namespace
}  // namespace game
