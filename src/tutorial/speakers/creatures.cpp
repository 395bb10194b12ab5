// The three who go with a new Keeper: "painted:fox,calm", frog and hedgehog; glad.

#include "tutorial/speakers/portrait.h"

namespace game::portrait {
namespace {

using engine::Lerp;

// The fox and the hedgehog share these eyes. Glad ones are closed and sit 0.4 of a radius lower:
// for the fox's radius of 42 that is 16.8.
void DarkEyes(Painting& p, Vec2 middle, float apart, float radius, bool glad, Color line) {
    // Side -1 is the left eye and 1 the right. Only the position is mirrored; look is the same for
    // both, so they gaze the same way.
    for (const float side : {-1.0f, 1.0f}) {
        const Vec2 at = middle + Vec2{side * apart, 0};
        if (glad)
            PaintClosedEye(p, at - Vec2{0, radius * 0.4f}, radius * 2, radius * 0.9f, line);
        else
            PaintEye(p, {.at = at,
                         .radius = radius,
                         .iris = Rgb(0xc98a4a),
                         .iris_edge = Rgb(0x5a2c20),
                         .pupil = 0.72f,
                         .look = {-3, 2},
                         .rim = line,
                         .outside_left = side < 0});
    }
}

// Paints from back to front, as later shapes cover earlier ones: tail, body, ears, head, then the
// face. Heights count upward from the bottom edge. Any face but "glad" comes out calm.
void PaintFox(Painting& p, std::string_view face) {
    const bool glad = face == "glad";
    const Color fur = Rgb(0xff9a4a), dark = Rgb(0x9a3a2c), cream = Rgb(0xfff0dc);
    // Behind him his tail, whose tip is alight.
    const Polygon tail =
        Smoothed({{470, 20}, {640, 90}, {690, 250}, {650, 400}, {610, 440}, {590, 330}, {560, 190}, {430, 120}});
    // The polygon gives the outline, and the round behind it brings the centre, radii, colours and
    // fur.
    FillRound(p, tail, {{590, 220}, 130, 230, fur, dark, Cover::Fur, 26});
    // The flame is built in layers, each smaller and paler than the one below, with a half
    // transparent glow over them. It has to follow the tail, whose tip it covers.
    p.Fill(Smoothed({{655, 300}, {690, 380}, {668, 480}, {640, 560}, {612, 500}, {575, 430}, {590, 340}}),
           {Rgb(0xffe070), Rgb(0xf0602c)});
    p.Fill(Smoothed({{648, 350}, {662, 410}, {640, 490}, {610, 430}, {615, 360}}), {Rgb(0xfffbe0), Rgb(0xffc040)});
    p.Shine({630, 450}, 90, Rgb(0xff9a30, 0.5f));

    FillRound(p, {{360, 90}, 210, 230, fur, dark, Cover::Fur, 30});
    // The bib's corners lie between y 20 and 300, so at.y / 300 runs from about 0.07 to 1: dull at
    // the bottom, cream at the throat.
    p.Fill(Smoothed({{270, 300}, {450, 300}, {440, 120}, {360, 20}, {280, 120}}),
           [&](Vec2 at) { return Textured(at, Lerp(Rgb(0xe8b898), cream, at.y / 300), Cover::Fur, 26); });

    // Joy lifts the head by 8. All parts of the face are placed relative to this point and rise
    // with it, while body and tail stay.
    const Vec2 head{360, 420 + (glad ? 8.0f : 0.0f)};
    // Ears and head are filled with the same round, so that their shading belongs together.
    const Round skull{head, 230, 210, fur, dark, Cover::Fur, 26};
    // The ears come before the head, whose outline then hides their roots.
    for (const float side : {-1.0f, 1.0f}) {
        FillRound(p,
                  Smoothed({head + Vec2{side * 70, 120}, head + Vec2{side * 150, 300}, head + Vec2{side * 186, 310},
                            head + Vec2{side * 214, 60}}),
                  skull);
        p.Fill(Smoothed({head + Vec2{side * 110, 130}, head + Vec2{side * 158, 258}, head + Vec2{side * 186, 90}}),
               {Rgb(0x5a2430), Rgb(0xc06a58)});
    }
    // The points go once round the head, and each one off the middle has a mirrored partner. Move
    // both, or the head turns lopsided.
    const Polygon outline =
        Smoothed({head + Vec2{0, 170}, head + Vec2{130, 150}, head + Vec2{200, 40}, head + Vec2{236, -50},
                  head + Vec2{130, -110}, head + Vec2{0, -160}, head + Vec2{-130, -110}, head + Vec2{-236, -50},
                  head + Vec2{-200, 40}, head + Vec2{-130, 150}});
    FillRound(p, outline, skull);
    for (const float side : {-1.0f, 1.0f})
        p.Fill(Smoothed({head + Vec2{side * 8, -10}, head + Vec2{side * 110, -24}, head + Vec2{side * 226, -52},
                         head + Vec2{side * 128, -108}, head + Vec2{side * 4, -156}}),
               [&](Vec2 at) {
                   // Cream down to 60 below the middle of the head, then darker over the next 130.
                   // At the patch's lowest corner, 156 below, the share is (156 - 60) / 130, about
                   // 0.74. Above the line the value would be negative, hence the clamp.
                   return Textured(at, Lerp(cream, Rgb(0xe0a888), engine::Clamp01((head.y - 60 - at.y) / 130)),
                                   Cover::Fur, 22);
               });
    DarkEyes(p, head + Vec2{0, 28}, 92, 42, glad, Rgb(0x3a1620));
    for (const float side : {-1.0f, 1.0f})
        Brow(p, head + Vec2{side * 60, 92}, head + Vec2{side * 120, 84}, 15, Rgb(0xb84a2c));
    Ball(p, head + Vec2{0, -62}, 27, Rgb(0x6a4450), Rgb(0x1a0c18));
    Mouth(p, head + Vec2{0, -96}, glad ? 86 : 60, glad ? 18 : 10, glad ? 26 : 0, Rgb(0x4a1c24));
}

// Here too, whatever isn't "glad" is calm. The head doesn't move with the mood; eyes, cheeks and
// mouth show it.
void PaintFrog(Painting& p, std::string_view face) {
    const bool glad = face == "glad";
    const Color skin = Rgb(0x7fd66a), dark = Rgb(0x1f6a5a);
    FillRound(p, {{360, 60}, 250, 250, skin, dark});
    p.Fill(Disc({360, 40}, 170, 210), {Rgb(0xe8f4b8), Rgb(0x8cc088)});
    const Vec2 head{360, 360};
    // The bulges for the eyes go in before the head, which covers their lower part. The eyes
    // follow later, centred 8 higher than the bulges.
    for (const float side : {-1.0f, 1.0f}) FillRound(p, {head + Vec2{side * 118, 138}, 92, 92, skin, dark});
    FillRound(p,
              Smoothed({head + Vec2{0, 150}, head + Vec2{170, 120}, head + Vec2{268, -20}, head + Vec2{170, -130},
                        head + Vec2{0, -150}, head + Vec2{-170, -130}, head + Vec2{-268, -20}, head + Vec2{-170, 120}}),
              {head, 270, 160, skin, dark});
    p.Fill(Smoothed({head + Vec2{0, -40}, head + Vec2{200, -50}, head + Vec2{130, -120}, head + Vec2{0, -140},
                     head + Vec2{-130, -120}, head + Vec2{-200, -50}}),
           {Rgb(0xd8ecaa), Rgb(0x8cc48c)});
    // The spots are deliberately uneven and not mirrored. They are partly transparent, so the
    // shading of the skin shows through.
    for (const Vec2 spot : {Vec2{-150, 60}, Vec2{-190, 20}, Vec2{170, 62}, Vec2{40, 110}, Vec2{-20, 122}})
        p.Fill(Disc(head + spot, 17, 13), Rgb(0x2f8a5a, 0.55f));
    for (const float side : {-1.0f, 1.0f}) {
        const Vec2 at = head + Vec2{side * 118, 146};
        if (glad)
            PaintClosedEye(p, at - Vec2{0, 20}, 108, 44, Rgb(0x14403a));
        else
            PaintEye(p, {.at = at,
                         .radius = 60,
                         .iris = Rgb(0xffe680),
                         .iris_edge = Rgb(0xd89a2c),
                         .pupil = 0.52f,
                         .look = {-8, 0},
                         .upper = 0.16f,
                         .lid = Rgb(0x6cc060),
                         .rim = Rgb(0x14403a),
                         .outside_left = side < 0});
        p.Fill(Disc(head + Vec2{side * 24, 30}, 6, 8), Rgb(0x14504a));
        // The blush is there in both moods; glad only makes it stronger, 0.6 against 0.25.
        p.Dab(head + Vec2{side * 206, -18}, 42, Rgb(0xff8a7a, glad ? 0.6f : 0.25f));
    }
    Mouth(p, head + Vec2{0, -20}, 300, glad ? 62 : 34, glad ? 40 : 0, Rgb(0x14504a));
    // A drop that has nowhere to be.
    p.Fill(Smoothed({{538, 612}, {560, 576}, {556, 548}, {538, 540}, {520, 548}, {516, 576}}),
           {Rgb(0xe0f8ff), Rgb(0x58b0e8)});
}

void PaintHedgehog(Painting& p, std::string_view face) {
    const bool glad = face == "glad";
    const Color quill = Rgb(0x9a7a5a), dark = Rgb(0x3a2a3c), skin = Rgb(0xf0cfa0);
    const Vec2 middle{360, 330};
    // The rings reach 359, 311, 263 and 215 from the middle, so each nearer ring covers the roots
    // of the one behind.
    for (int ring = 3; ring >= 0; --ring) {  // quills, the far ones first; a few have caught a leaf
        const float far = 215 + 48 * float(ring);
        // 35 quills fan from -45 to 225 degrees, which leaves a quarter of the circle open at the
        // bottom for the body. Odd rings are turned by 0.04 radians so that their quills don't
        // line up with those of their neighbours.
        for (int i = 0; i <= 34; ++i) {
            const float angle = (-0.25f + 1.5f * float(i) / 34) * engine::kPi + 0.04f * float(ring % 2),
                        wild = engine::HashNoise(i, ring, 7);
            // Two unit vectors: way points outward along the quill, side across it.
            const Vec2 way{std::cos(angle), std::sin(angle)}, side{-way.y, way.x};
            // The root lies 110 inside the ring. For the nearest ring that is 105 from the middle,
            // well under the face that is painted later.
            const Vec2 tip = middle + way * (far + 46 * wild), root = middle + way * (far - 110);
            // Quills that point right or up are lighter. The sum can leave the range of 0 to 1: up
            // to the right, with much noise, it passes 1, and at the lower left it can drop below
            // 0.
            const float lit = engine::Clamp01(0.4f + 0.4f * way.x + 0.25f * way.y + 0.2f * wild);
            p.Fill({root + side * 17, tip, root - side * 17}, {Lerp(dark, Rgb(0xffe0b0), lit), Lerp(dark, quill, lit)});
        }
    }
    for (const Vec2 at : {Vec2{150, 560}, Vec2{610, 520}}) {
        // Turns each leaf away from the middle: the one at x 150 points left, the one at 610
        // right.
        const float turn = at.x < 360 ? -1.0f : 1.0f;
        p.Fill(Smoothed({at, at + Vec2{turn * 40, 46}, at + Vec2{turn * 104, 40}, at + Vec2{turn * 62, -8}}),
               {Rgb(0xa8e070), Rgb(0x3a8a4a)});
        p.Line(at, at + Vec2{turn * 90, 34}, 4, Rgb(0x2f6a3c));
    }
    FillRound(p, {{360, 70}, 200, 190, Rgb(0xf8e0b8), Rgb(0xa87858), Cover::Fur, 26});
    // The face shares its centre with the quills, so moving middle moves both. Belly and leaves
    // have fixed places and would stay behind.
    const Round skull{middle, 196, 176, skin, Rgb(0x9a6a58), Cover::Fur, 22};
    for (const float side : {-1.0f, 1.0f}) {
        FillRound(p, {middle + Vec2{side * 160, 128}, 50, 50, Rgb(0xc09a70), Rgb(0x6a4a44)});
        p.Fill(Disc(middle + Vec2{side * 158, 124}, 28, 28), {Rgb(0xe8a890), Rgb(0xa86a60)});
    }
    // The point at the top is lower than its neighbours, 130 against 168, which gives the brow a
    // dip between two humps.
    FillRound(
        p,
        Smoothed({middle + Vec2{0, 130}, middle + Vec2{100, 168}, middle + Vec2{186, 60}, middle + Vec2{170, -80},
                  middle + Vec2{0, -160}, middle + Vec2{-170, -80}, middle + Vec2{-186, 60}, middle + Vec2{-100, 168}}),
        skull);
    DarkEyes(p, middle + Vec2{0, 34}, 84, 37, glad, Rgb(0x2c1824));
    // Snout, nose and mouth lie on top of each other and need this order.
    FillRound(p, {middle + Vec2{0, -50}, 74, 54, Rgb(0xfff0d0), Rgb(0xc89a78)});
    Ball(p, middle + Vec2{0, -22}, 29, Rgb(0x7a5460), Rgb(0x1a0c18));
    Mouth(p, middle + Vec2{0, -66}, glad ? 76 : 50, glad ? 15 : 9, glad ? 24 : 0, Rgb(0x4a2430));
    for (const float side : {-1.0f, 1.0f})
        p.Dab(middle + Vec2{side * 130, -32}, 34, Rgb(0xff8a7a, glad ? 0.55f : 0.3f));
}

PAINTED({"fox", kWidth, kHeight, PaintFox}, {"frog", kWidth, kHeight, PaintFrog},
        {"hedgehog", kWidth, kHeight, PaintHedgehog})

}  // namespace
}  // namespace game::portrait
