// Invitations and charms for the creature that visits during a seasonal event: some invite it, others make it
// stronger.

#include "things/thing.h"

namespace things {
namespace {

void Towel(Thing& t) {
    const Cloth cloth = t.Felt(0xf4fbff), under = t.Felt(0x9cc8f0);
    t.Stuff(Soft({{-44, 84}, {62, 78}, {70, -44}, {-36, -50}}, 12), under);
    t.Stuff(Soft({{-62, 88}, {46, 90}, {52, -84}, {-56, -88}}, 14), cloth);
    for (const float y : {-44.0f, -62.0f}) t.Mark(Box({-4, y}, 56, 6, 1), Rgb(0x3a7ae0), 1);
    t.Mark(Box({-8, 52}, 56, 3, 1), Rgb(0x8ab0e0), 2);
}
void BarOfSoap(Thing& t) {
    const Cloth bubble{.color = Rgb(0xc8f0ff), .gloss = 1, .glow = 0.4f};
    t.Stuff(At({0, -18}, Soft({{-84, 34}, {84, 34}, {84, -38}, {-84, -38}}, 32), 1, -8), Shiny(0xff9ac0, 0.9f));
    t.Mark(At({0, -14}, Ring(Ball({}, 48, 18), Ball({}, 40, 12)), 1, -8), Rgb(0xd85a8a), 1);
    // Each Vec3 packs a flat position and a radius, so the first bubble sits at (-44, 46) with
    // radius 22.
    for (const auto& [x, y, radius] : {engine::Vec3{-44, 46, 22}, {2, 62, 30}, {46, 40, 15}})
        t.Stuff(Ball({x, y}, radius, radius), bubble);
}
void AlarmClock(Thing& t) {
    PaintOn(t, "clock");
}
void Cushion(Thing& t) {
    // The gold corner pieces go in before the body, which then covers their inner halves.
    for (const auto& corner : {Vec2{-74, 58}, {74, 58}, {-74, -58}, {74, -58}}) t.Stuff(Ball(corner, 15, 15), kGold);
    // The points alternate between corners and mid-sides pulled inward, 46 instead of 60 and 64
    // instead of 74, which gives the sagging sides.
    t.Stuff(Around({{-74, 60}, {0, 46}, {74, 60}, {64, 0}, {74, -60}, {0, -46}, {-74, -60}, {-64, 0}}),
            t.Felt(0x9a6af0));
    for (const float side : {-1.0f, 1.0f})
        t.Mark(Tube({{side * 12, 4, 3}, {side * 34, 10, 2}, {side * 50, 8, 1}}), Rgb(0x5a2cb0), 2);
    t.Stuff(Ball({0, 0}, 9, 9), kGold);
}
void Stamp(Thing& t) {
    Polygon edge;  // perforated
    const float side = 80, tall = 92;
    // Adds three points per tooth, the middle one pushed to the left of the direction of travel.
    // The sides must therefore run anticlockwise, or the notches would stick out. On the bottom
    // side a step is 160 / 7 = 22.9, so the first tooth has points at x -75.4, -68.6 and -61.7,
    // with the middle one raised by 7.8.
    const auto along = [&](Vec2 from, Vec2 to, int teeth) {
        const Vec2 step = (to - from) * (1.0f / float(teeth));
        const Vec2 in = Vec2{-step.y, step.x} * (0.34f);
        for (int i = 0; i < teeth; ++i) {
            edge.push_back(from + step * (float(i) + 0.2f));
            edge.push_back(from + step * (float(i) + 0.5f) + in);
            edge.push_back(from + step * (float(i) + 0.8f));
        }
    };
    // Seven teeth over 160 and eight over 184 give steps of 22.9 and 23, so the notches look equal
    // on all sides.
    along({-side, -tall}, {side, -tall}, 7), along({side, -tall}, {side, tall}, 8);
    along({side, tall}, {-side, tall}, 7), along({-side, tall}, {-side, -tall}, 8);
    t.Stuff(edge, kPaper, 0.5f);
    t.Draw(Box({0, 0}, 58, 70, 4), Rgb(0x3a4ac0), Rgb(0x1c1c5c));
    t.Stuff(At({0, 10}, Moon(), 0.8f), kGold, 0.6f);
    t.Draw(Box({0, -52}, 40, 6, 3), Rgb(0xfff0d2));
}
void Postcard(Thing& t) {
    // Card, picture and land share the same turn of 8; change it in all three or they come apart.
    t.Stuff(At({0, 0}, Box({0, 0}, 92, 64, 6), 1, 8), kPaper, 0.5f);
    t.Draw(At({0, 0}, Box({0, 0}, 80, 52, 3), 1, 8), Rgb(0xff9a6a), Rgb(0x6a3a9a));
    t.Draw(At({0, 0}, Soft({{-80, -52}, {80, -52}, {80, -10}, {30, 8}, {-10, -18}, {-80, 0}}, 6), 1, 8), Rgb(0x2a5a8a),
           Rgb(0x142a5c));
    t.Stuff(Ball({30, 26}, 15, 15), {.color = Rgb(0xfff0b0), .glow = 0.8f}, 0.5f);
}

THINGS({"towel", Towel}, {"soap", BarOfSoap}, {"alarm_clock", AlarmClock}, {"cushion", Cushion}, {"stamp", Stamp},
       {"postcard", Postcard})

}  // namespace
}  // namespace things
