#pragma once
// What the portraits of the people in conversations are painted with. All of them stand in the same evening: a lamp on
// the right, blue shadows on the left. A face is the same head with other eyes, lids, brows and mouth:
//
//   "painted:ferryman,startled"
//
// Places are in pixels from the lower left corner of a picture of 720 by 780.

#include <string_view>

#include "engine/draw/painting.h"

namespace game::portrait {

using engine::Color;
using engine::Painting;
using engine::Polygon;
using engine::Rgb;
using engine::Vec2;

constexpr int kWidth = 720, kHeight = 780;

// ---- Surfaces ----

enum class Cover { Smooth, Feathers, Fur, Cloth };

// Something round in that light: its middle, its size, its colour where it is lit and where it isn't.
struct Round {
    Vec2 middle;
    float radius_x, radius_y;
    Color light, shade;
    Cover cover = Cover::Smooth;
    float grain = 30;  // size of a feather, length of a hair

    Color At(Vec2 place) const;
};
Color Textured(Vec2 at, Color color, Cover cover, float grain);

void FillRound(Painting& p, const Round& round, float uneven = 0, int seed = 0);
void FillRound(Painting& p, const Polygon& outline, const Round& round);
void Ball(Painting& p, Vec2 at, float radius, Color light, Color shade);  // a button, a nose, a pearl

Polygon Disc(Vec2 middle, float radius_x, float radius_y, float uneven = 0, int seed = 0);
// A smooth closed shape through these points.
Polygon Smoothed(const Polygon& corners, int steps = 10);
Polygon Mirrored(const Polygon& outline, float axis_x);

// ---- Faces ----

struct Eye {
    Vec2 at;
    float radius = 60;
    Color iris = Rgb(0xffe27a), iris_edge = Rgb(0xe07a1c);
    float pupil = 0.5f;          // part of the radius
    Vec2 look;                   // where it looks, in pixels from its middle
    float upper = 0, lower = 0;  // how far the lids cover it, 0 to 1
    float slant = 0;             // of the upper lid, in pixels; above 0 it falls to the outside: sad
    Color lid = Rgb(0xc99a78);
    Color rim = Rgb(0x4a2c38);
    bool outside_left = true;  // on which side "outside" is
};
void PaintEye(Painting& p, const Eye& eye);

// A closed eye: a bow, upwards when it is glad, downwards in sleep.
void PaintClosedEye(Painting& p, Vec2 at, float width, float bow, Color line);

void Brow(Painting& p, Vec2 inner, Vec2 outer, float width, Color color);
// Corners and how far its middle hangs below them: above 0 it smiles. Open shows its inside.
void Mouth(Painting& p, Vec2 middle, float width, float smile, float open, Color line);

}  // namespace game::portrait
