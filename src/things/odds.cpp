// Lost property, signs such as exclamation marks, and the emblems of the two houses.

#include "things/thing.h"

namespace things {
namespace {

// ---- Lost property ----

void Glove(Thing& t) {
    // Later shapes cover earlier ones: the palm hides the lower ends of the fingers and the thumb,
    // and the cuff hides the palm's lower edge. The fingers spread like a fan, from 14 degrees on
    // the left to -16 on the right.
    const Cloth wool = t.Felt(0xe8584a);
    for (const auto& [x, y, turn] : {Vec3{-34, 44, 14}, Vec3{-8, 58, 4}, Vec3{18, 54, -6}, Vec3{42, 36, -16}})
        t.Stuff(Ball({x, y}, 14, 36, turn), wool);
    t.Stuff(Ball({-62, -6}, 15, 32, 44), wool);
    t.Stuff(Soft({{-48, 34}, {50, 34}, {44, -50}, {-40, -50}}, 20), wool);
    t.Stuff(Box({2, -62}, 48, 20, 10), t.Felt(0xfff0dc));
}
void Umbrella(Thing& t) {
    t.Stuff(Tube({{0, 70, 4}, {0, -60, 5}, {16, -84, 5}, {34, -66, 5}}), kWood);
    // A point given twice makes a sharp corner in the curve, as at the tips of the rim. The canopy
    // also hides the stick above its lower edge.
    t.Stuff(Around({{-90, 0},
                    {-90, 0},
                    {-60, 62},
                    {0, 86},
                    {60, 62},
                    {90, 0},
                    {90, 0},
                    {60, 12},
                    {30, 0},
                    {30, 0},
                    {0, 12},
                    {-30, 0},
                    {-30, 0},
                    {-60, 12}}),
            Shiny(0x7a5ae0, 0.4f));
    for (const float side : {-1.0f, 1.0f})
        t.Mark(Tube({{0, 84, 2}, {side * 24, 50, 2}, {side * 30, 0, 2}}), Rgb(0xd0c0ff), 0.8f);
    t.Stuff(Ball({0, 88}, 6, 9), kGold);
}
void Boots(Thing& t) {
    t.Stuff(Soft({{-26, 86}, {34, 86}, {30, -6}, {36, -72}, {-78, -72}, {-84, -40}, {-30, -14}}, 16),
            Shiny(0xffc03a, 0.9f));
    t.Mark(Box({4, 74}, 40, 7, 2), Rgb(0xfff4d8), 1);
    t.Stuff(Box({-22, -76}, 62, 12, 6), Shiny(0x8a4a2a, 0.3f));
}
void Clock(Thing& t) {
    for (const float side : {-1.0f, 1.0f}) {
        t.Stuff(Ball({side * 40, 74}, 26, 20, side * -32), kGold);
        t.Stuff(Tube({{side * 40, -66, 7}, {side * 58, -92, 7}}), kGold);
    }
    t.Stuff(Ball({0, -4}, 78, 78), Shiny(0xd8483a, 0.7f), 0.8f);
    t.Raise(Ball({0, -4}, 60, 60), {.color = Rgb(0xfffaf0)});
    // Each mark is set above the middle of the face and then turned about it, 12 times 30 degrees
    // for the full circle. A small picture goes without them.
    if (!t.small)
        for (int i = 0; i < 12; ++i) t.Draw(At({0, -4}, Box({0, 50}, 2, 5, 1), 1, 30 * float(i)), Rgb(0x4a3060));
    // The hands show four o'clock: the long one points straight up, and the short one goes 26 to
    // the right and 16 down, about 122 degrees from the top.
    t.Stuff(Tube({{0, -4, 4}, {0, 34, 4}}), {.color = Rgb(0x2a1440)});
    t.Stuff(Tube({{0, -4, 5}, {26, -20, 5}}), {.color = Rgb(0x2a1440)});
}
void Bear(Thing& t) {
    const Cloth plush = t.Felt(0xc88a4a);
    // Legs, arms and ears come first and so lie behind the body and the head. The body reaches up
    // to 14 and the head down to -10, so they overlap at the neck.
    for (const float side : {-1.0f, 1.0f}) {
        t.Stuff(Ball({side * 42, -66}, 27, 22), plush);
        t.Stuff(Ball({side * 52, -16}, 17, 28, side * 30), plush);
        t.Stuff(Ball({side * 42, 74}, 19, 19), plush);
    }
    t.Stuff(Ball({0, -34}, 46, 48), plush);
    t.Stuff(Ball({0, 38}, 56, 48), plush);
    t.Stuff(Ball({0, 22}, 24, 18), t.Felt(0xf8dcb0));
    t.Draw(Ball({0, 30}, 9, 6), Rgb(0x2a1018));
    for (const float side : {-1.0f, 1.0f}) t.Draw(Ball({side * 24, 46}, 7, 8), Rgb(0x2a1018));
}
void Sock(Thing& t) {
    t.Stuff(Soft({{-16, 88}, {42, 88}, {40, -10}, {34, -62}, {-20, -84}, {-76, -74}, {-80, -38}, {-26, -16}}, 24),
            t.Felt(0x4aa0e8));
    for (const float y : {72.0f, 40.0f}) t.Mark(Box({12, y}, 50, 8, 1), Rgb(0xfff6e4), 1);
    t.Tone({-78, -60}, 44, 40, Rgb(0xff6a5a), 1);
}
void Drum(Thing& t) {
    t.Stuff(Soft({{-76, 30}, {76, 30}, {70, -66}, {-70, -66}}, 14), Shiny(0xe04848, 0.5f));
    // Each V begins where the last one ended: -72 to -36, -36 to 0, 0 to 36, 36 to 72. The gold
    // rim, drawn next, covers their upper ends.
    for (int i = 0; i < 4; ++i)
        t.Mark(
            Tube({{-72 + 36 * float(i), 22, 2.5f}, {-54 + 36 * float(i), -62, 2.5f}, {-36 + 36 * float(i), 22, 2.5f}}),
            Rgb(0xffe08a), 0.6f);
    t.Stuff(Ball({0, 30}, 80, 26), kGold);
    // The skin is smaller than the rim and sits 4 higher, so 10 of the rim shows in front and 2 at
    // the back.
    t.Stuff(Ball({0, 34}, 70, 20), {.color = Rgb(0xfff6e6)}, 0.5f);
    t.Stuff(Tube({{-20, 40, 5}, {50, 84, 5}}), kWood);
    t.Stuff(Ball({-24, 38}, 11, 9), {.color = Rgb(0xffe8c8)});
}
void Spectacles(Thing& t) {
    t.Stuff(Tube({{-18, 10, 6}, {0, 18, 6}, {18, 10, 6}}), kGold);
    for (const float side : {-1.0f, 1.0f}) {
        t.Stuff(Tube({{side * 86, 10, 6}, {side * 92, 44, 5}}), kGold);
        t.Draw(Ball({side * 50, -4}, 34, 34), Rgb(0xd8f0ff, 0.8f), Rgb(0x8ac0f0, 0.8f));
        t.Stuff(Ring(Ball({side * 50, -4}, 42, 42), Ball({side * 50, -4}, 31, 31)), kGold);
    }
}

// ---- Signs ----

Recipe Mark(const char* which, uint32_t color) {
    // The recipe keeps only the pointer, so the string must live as long as the recipe does;
    // literals do. Its first character decides: '!' gives a stroke, anything else a question mark.
    return [=](Thing& t) {
        const Cloth body = Shiny(color, 0.8f);
        t.Stuff(Ball({0, -72}, 16, 16), body);
        if (which[0] == '!')
            t.Stuff(Soft({{-22, 88}, {22, 88}, {11, -38}, {-11, -38}}, 10), body);
        else
            t.Stuff(Tube({{-42, 40, 13},
                          {-26, 74, 14},
                          {14, 78, 15},
                          {40, 48, 15},
                          {26, 14, 14},
                          {2, -8, 13},
                          {0, -38, 13}}),
                    body);
    };
}
void Warning(Thing& t) {
    t.Stuff(Soft({{0, 92}, {96, -76}, {-96, -76}}, 26), Shiny(0xffc02a, 0.6f));
    t.Stuff(Soft({{-13, 40}, {13, 40}, {7, -22}, {-7, -22}}, 6), {.color = Rgb(0x3a1830)}, 0.4f);
    t.Stuff(Ball({0, -46}, 11, 11), {.color = Rgb(0x3a1830)}, 0.4f);
}
// Every part is drawn around the origin, then scaled and moved: with size 0.72 at (46, 14), the
// horn's tip (46, 94) lands at about (79, 82). The horns come before the head, which hides their
// roots. They also bring slanted eyes, while a pawn without horns has no face.
void Pawn(Thing& t, Vec2 at, float size, uint32_t color, bool horns) {
    const Cloth body = Shiny(color, 0.5f);
    if (horns)
        for (const float side : {-1.0f, 1.0f})
            t.Stuff(At(at, Around({{side * 14, 66}, {side * 46, 94}, {side * 46, 94}, {side * 38, 50}}), size),
                    Shiny(0xffe8c8, 0.5f));
    t.Stuff(At(at, Around({{0, 20}, {40, 6}, {60, -40}, {62, -78}, {0, -88}, {-62, -78}, {-60, -40}, {-40, 6}}), size),
            body);
    t.Stuff(At(at, Ball({0, 40}, 40, 40), size), body);
    if (!horns) return;
    for (const float side : {-1.0f, 1.0f})
        t.Draw(At(at, Soft({{side * 6, 36}, {side * 28, 50}, {side * 24, 32}}, 3), size), Rgb(0x2a0a20));
}
Recipe Side(bool foes, bool several) {
    return [=](Thing& t) {
        const uint32_t front = foes ? 0xf0483c : 0x4a9af0, back = foes ? 0xb02c48 : 0x2c68c0;
        // The two at the back are smaller and darker and are drawn first, so that the one in front
        // overlaps them. That one also stands 10 lower than it does alone.
        if (several)
            for (const float x : {-46.0f, 46.0f}) Pawn(t, {x, 14}, 0.72f, back, foes);
        Pawn(t, {0, several ? -10.0f : 0}, several ? 0.86f : 1, front, foes);
    };
}
void Friend(Thing& t) {  // two figures with a heart
    Pawn(t, {-36, 0}, 0.84f, 0x4a9af0, false);
    Pawn(t, {38, -8}, 0.8f, 0x6cc84a, false);
    t.Stuff(At({0, 66}, things::Heart(), 0.3f), Shiny(0xff5a6a));
}
void Card(Thing& t) {
    t.Stuff(At({}, Box({}, 56, 80, 12), 1, 10), {.color = Rgb(0xfff4e4)}, 0.4f);
    t.Stuff(At({}, Box({}, 45, 69, 8), 1, 10), Shiny(0x5a5ad8, 0.3f), 0.4f);
    t.Stuff(At({}, Star(5, 36, 17, 5), 1, 10), kGold);
}
void Apple(Thing& t) {
    t.Stuff(Around({{0, 44},
                    {40, 58},
                    {78, 30},
                    {72, -34},
                    {34, -80},
                    {0, -72},
                    {-34, -80},
                    {-72, -34},
                    {-78, 30},
                    {-40, 58}}),
            Shiny(0xe8403c, 0.9f));
    t.Stuff(Tube({{0, 44, 5}, {8, 86, 5}}), kWood);
    t.Stuff(At({38, 76}, Leaf(), 0.5f, -30), Shiny(0x6cc84a, 0.4f));
}
void Knot(Thing& t) {
    const Cloth rope{.color = Rgb(0xe8c48a), .mottled = 0.2f};
    // One strand is drawn twice, first turned by half a circle and then as it is, so the second
    // lies over the first wherever they cross.
    for (const float turned : {180.0f, 0.0f}) {
        t.Stuff(At({}, Tube({{86, 26, 12}, {30, 30, 13}, {-34, -8, 13}, {-30, -46, 13}, {10, -44, 13}, {24, -10, 13}}),
                   1, turned),
                rope);
        for (int i = 0; i < 4 && !t.small; ++i)
            t.Mark(At({}, At({84 - 15 * float(i), 26}, Box({}, 2, 14, 1), 1, 30), 1, turned), Rgb(0x9a6a3a, 0.7f),
                   0.6f);
    }
}

void Wheel(Thing& t) {
    t.Stuff(Ball({}, 90, 90), kGold);
    constexpr uint32_t kFields[] = {0xffd76a, 0x4a6ed0, 0x8a5ce0, 0x3f9fd8, 0xe0607a, 0x4fae7c};
    for (int i = 0; i < 6; ++i) {
        // 1.0472 is a sixth of a circle in radians. Sine for x and cosine for y start at the top
        // and go clockwise: rim(0) is (0, 68), rim(1) about (59, 34), and rim(6) is the top again,
        // which closes the last field.
        const auto rim = [](int at) {
            return Vec2{68 * std::sin(float(at) * 1.0472f), 68 * std::cos(float(at) * 1.0472f)};
        };
        // Halfway between two neighbours on the rim, the radius is only 68 * cos(30 degrees),
        // about 59, which would leave the edge flat. The factor 0.58 instead of 0.5 puts the point
        // at about 68.3 and so rounds the field.
        t.Draw(Soft({{}, rim(i), (rim(i) + rim(i + 1)) * 0.58f, rim(i + 1)}, 3), Rgb(kFields[i]));
    }
    t.Stuff(Ball({}, 20, 20), kGold);
    t.Stuff(Around({{-16, 96}, {16, 96}, {0, 60}, {0, 60}}), Shiny(0xf0485a));
}

// ---- The two houses ----

void Larkspur(Thing& t) {
    t.Stuff(Tube({{6, -90, 5}, {0, 0, 5}, {-6, 80, 3}}), Shiny(0x5ab04a, 0.3f));
    for (const float side : {-1.0f, 1.0f})
        t.Stuff(At({side * 30, -70}, Ball({}, 11, 30), 1, side * -56), Shiny(0x6cc05a, 0.3f));
    // The rows climb by 31 and shrink by 0.15: from y -40 at full size to y 84 at 0.4. Each also
    // shifts 1 to the left, as the stem leans that way.
    for (int row = 0; row < 5; ++row) {
        const float y = -40 + 31 * float(row), size = 1 - 0.15f * float(row);
        // The middle blossom comes last and 8 higher, so it lies in front of the other two.
        for (const float side : {-1.0f, 1.0f, 0.0f}) {
            const Vec2 at{side * 34 * size - float(row), y + (side == 0 ? 8.0f : 0)};
            for (int i = 0; i < 5; ++i)
                t.Stuff(At(at, Ball({0, 14 * size}, 11 * size, 15 * size), 1, 72 * float(i) + side * 20),
                        Shiny(side == 0 ? 0x7a8cff : 0x5a68e8, 0.2f));
            t.Draw(Ball(at, 6 * size, 6 * size), Rgb(0xfffbe0));
        }
    }
}
void Wintermoth(Thing& t) {
    for (const bool right : {false, true}) {
        // All outlines are given for the left half and mirrored for the right. Tone() takes a
        // point and not an outline, so its x is switched by hand.
        const auto side = [&](Polygon p) { return right ? Mirrored(std::move(p)) : p; };
        t.Stuff(side(Around({{-6, 20}, {-44, 66}, {-96, 70}, {-96, 70}, {-88, 14}, {-50, -8}, {-8, -6}})),
                t.Felt(0xcfd4ff));
        t.Tone({right ? 96.0f : -96.0f, 70}, 60, 50, Rgb(0x7a68c8), 0.9f);
        t.Stuff(side(Around({{-6, 0}, {-56, -16}, {-62, -60}, {-40, -74}, {-12, -44}})), t.Felt(0xa8a8e8));
        t.Stuff(side(Ball({-58, 36}, 16, 16)), Shiny(0xffd24a, 0.3f));
        t.Draw(side(Ball({-58, 36}, 7, 8)), Rgb(0x2a1440));
        t.Stuff(side(Tube({{-4, 38, 4}, {-18, 70, 5}, {-40, 88, 3}})), t.Felt(0xe8e4ff));
    }
    // Body and head come last, to cover the roots of the wings and feelers.
    t.Stuff(Ball({0, -10}, 15, 48), t.Felt(0xf4f0ff));
    t.Stuff(Ball({0, 34}, 17, 16), t.Felt(0xf4f0ff));
}

THINGS({"glove", Glove}, {"umbrella", Umbrella}, {"boots", Boots}, {"clock", Clock}, {"bear", Bear}, {"sock", Sock},
       {"drum", Drum}, {"spectacles", Spectacles}, {"apple", Apple}, {"knot", Knot}, {"card", Card}, {"wheel", Wheel})
THINGS({"alert", Mark("!", 0xff5a48)}, {"question", Mark("?", 0xffca3a)}, {"warning", Warning},
       {"self", Side(false, false)}, {"team", Side(false, true)}, {"foe", Side(true, false)},
       {"foes", Side(true, true)}, {"friend", Friend}, {"larkspur", Larkspur}, {"wintermoth", Wintermoth})

}  // namespace
}  // namespace things
