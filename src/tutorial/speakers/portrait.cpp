/*
 * Turns outlines and light into painted surfaces, and builds eyes, brows and mouths from them. An
 * outline is a Polygon from Disc or Smoothed; a Round gives the colour at each place inside it,
 * first blending shade and light, then adding texture, then the lamp's glow. FillRound brings the
 * two together. Nothing is remembered between calls except what is already on the Painting, so
 * later paint covers earlier paint and callers have to work from back to front.
 */
#include "tutorial/speakers/portrait.h"

#include <cmath>

namespace game::portrait {

using engine::Clamp01;
using engine::HashNoise;
using engine::Lerp;
using engine::outlines::Ease;

namespace {

constexpr Color kLamp = Rgb(0xffc070);

// Adds light instead of blending towards it, so dark colours keep their depth. Alpha stays as it
// was: a highlight must not make a thin colour more solid.
Color Plus(Color color, Color light, float part) {
    return {Clamp01(color.r + light.r * part), Clamp01(color.g + light.g * part), Clamp01(color.b + light.b * part),
            color.a};
}

}  // namespace

// ---- Surfaces ----

Color Textured(Vec2 at, Color color, Cover cover, float grain) {
    switch (cover) {
        case Cover::Smooth:
            return color;
        case Cover::Feathers: {  // scales, row over row
            // Odd rows shift by half a scale, like bricks. Below zero int(row) % 2 gives -1, which
            // still counts as odd, so the pattern holds there.
            const float row = std::floor(at.y / grain), along = at.x / grain * 0.9f + (int(row) % 2 ? 0.5f : 0);
            // u runs from -0.5 to 0.5 across a scale and v from 0 to 1 up the row. The edge is a
            // bow, at 0.25 in the middle and 0.725 at the sides.
            const float u = along - std::floor(along) - 0.5f, v = at.y / grain - row, edge = v - (0.25f + 1.9f * u * u);
            return Times(color, edge < 0 ? 0.8f + 0.2f * HashNoise(int(std::floor(along)), int(row), 3) : 1 + 0.1f * v);
        }
        case Cover::Fur: {  // short strokes, a little wild
            const float wave = std::sin(at.y / grain * 2.1f) * grain * 0.16f;
            // Noise stretched into strands: 5 pixels across, but a whole grain along y.
            const float hair = engine::SmoothNoise((at.x + wave) / 5, at.y / grain, 4);
            return Times(color, 0.86f + 0.26f * hair);
        }
        case Cover::Cloth:
            // Slanting threads, grain apart and 18 percent of it wide: about 4 pixels for 22.
            // Without abs, fmod would turn negative left of zero and darken everything there.
            return Times(color, std::fmod(std::abs(at.x + at.y * 0.5f), grain) < grain * 0.18f ? 0.84f : 1);
    }
    return color;
}

Color Round::At(Vec2 place) const {
    const Vec2 d{(place.x - middle.x) / radius_x, (place.y - middle.y) / radius_y};
    const Color color = Textured(place, Lerp(shade, light, Clamp01(0.55f - d.x * 0.35f + d.y * 0.38f)), cover, grain);
    // Clamped before the power, or the far side would go negative and lose light. The fifth power
    // keeps the glow at the rim: about 0.45 at the right edge, next to nothing in the middle.
    return Plus(color, kLamp, std::pow(Clamp01(d.x * 0.75f + d.y * 0.25f + 0.12f), 5.0f) * 0.9f);
}

void FillRound(Painting& p, const Round& round, float uneven, int seed) {
    FillRound(p, Disc(round.middle, round.radius_x, round.radius_y, uneven, seed), round);
}

// The outline may reach beyond the Round's radii; At clamps its blend, so such places simply keep
// the end colours.
void FillRound(Painting& p, const Polygon& outline, const Round& round) {
    p.Fill(outline, [&](Vec2 at) { return round.At(at); });
}

void Ball(Painting& p, Vec2 at, float radius, Color light, Color shade) {
    p.Fill(Disc(at, radius, radius), [=](Vec2 place) {
        const float away = engine::Distance(place, at + Vec2{radius * 0.25f, radius * 0.35f}) / (radius * 1.3f);
        return Lerp(light, shade, Clamp01(away));
    });
}

// Rounder than the engine's: these are large.
Polygon Disc(Vec2 middle, float radius_x, float radius_y, float uneven, int seed) {
    // For a radius of 290 the straight pieces stray only about 0.1 pixels from the true curve.
    constexpr int kCorners = 120;
    Polygon polygon;
    for (int i = 0; i < kCorners; ++i) {
        const float angle = float(i) / kCorners * 2 * engine::kPi;
        const float far = 1 + uneven * (engine::SmoothNoise(float(i) / 2, 0, seed) - 0.5f);
        polygon.push_back(middle + Vec2{std::cos(angle) * radius_x, std::sin(angle) * radius_y} * far);
    }
    return polygon;
}

// A Catmull-Rom curve: it passes through every corner, but may bulge past them in between. Gives
// corners times steps points, and an empty outline for an empty one.
Polygon Smoothed(const Polygon& corners, int steps) {
    Polygon smooth;
    const size_t count = corners.size();
    for (size_t i = 0; i < count; ++i) {
        // Neighbours wrap around to close the shape. Adding count before taking 1 keeps the
        // unsigned index from running below zero at the first corner.
        const Vec2 a = corners[(i + count - 1) % count], b = corners[i], c = corners[(i + 1) % count],
                   d = corners[(i + 2) % count];
        for (int step = 0; step < steps; ++step) {
            // Stops short of 1, because the next corner opens its own piece; reaching it would
            // double the point.
            const float t = float(step) / float(steps), t2 = t * t, t3 = t2 * t;
            smooth.push_back((b * 2 + (c - a) * t + (a * 2 - b * 5 + c * 4 - d) * t2 + (b * 3 - a - c * 3 + d) * t3) *
                             0.5f);
        }
    }
    return smooth;
}

Polygon Mirrored(const Polygon& outline, float axis_x) {
    Polygon mirrored = outline;
    for (Vec2& corner : mirrored) corner.x = 2 * axis_x - corner.x;
    return mirrored;
}

// ---- Faces ----

void PaintEye(Painting& p, const Eye& eye) {
    const float r = eye.radius;
    const Vec2 c = eye.at;
    // Everything here is stacked: rim, iris, pupil, glints, then the lids over them all. The pupil
    // isn't clipped to the iris, so look and pupil together must stay within the radius.
    p.Fill(Disc(c, r + r * 0.12f, r + r * 0.12f), eye.rim);
    p.Fill(Disc(c, r, r), [&](Vec2 at) {
        const Color color = Lerp(eye.iris, eye.iris_edge, Clamp01(engine::Distance(at, c - Vec2{0, r * 0.3f}) / r));
        return Times(color, at.y > c.y + r * 0.5f ? 0.82f : 1);  // in the shadow of the lid
    });
    const float pupil = r * eye.pupil;
    const Vec2 look = c + eye.look;
    p.Fill(Disc(look, pupil, pupil), Rgb(0x1c1024));
    p.Fill(Disc(look + Vec2{r * 0.24f, r * 0.3f}, r * 0.17f, r * 0.19f), Rgb(0xffffff, 0.95f));
    p.Fill(Disc(look + Vec2{-r * 0.22f, -r * 0.24f}, r * 0.08f, r * 0.08f), Rgb(0xffffff, 0.6f));

    const float outside = eye.outside_left ? -1.0f : 1.0f, cover = r * 1.14f;
    const auto lid = [&](float part, float side, float slant) {  // side 1: from above
        Polygon shape;
        for (int i = 0; i <= 24; ++i) {
            const float angle = engine::kPi * float(i) / 24;
            shape.push_back(c + Vec2{std::cos(angle) * cover, std::sin(angle) * cover * side});
        }
        // part 0 puts the lid's edge at its own end of the eye, 0.5 at the middle, 1 at the far
        // end.
        const float edge = side * (cover - 2 * cover * part);
        for (int i = 0; i <= 12; ++i) {
            const float x = -1 + float(i) / 6, bow = (1 - x * x) * r * 0.12f * side;
            const float y = edge + bow - slant * x * outside;
            // Half the width of the eye at this height, which keeps the lid's edge inside the
            // circle. The max guards the root when bow or slant pushes y past the circle.
            const float reach = std::sqrt(std::max(1 - (y / cover) * (y / cover), 0.0f)) * cover;
            shape.push_back(c + Vec2{std::clamp(x * cover, -reach, reach), y});
        }
        p.Fill(shape, [&](Vec2 at) { return Times(eye.lid, 0.86f + 0.2f * Clamp01((at.y - c.y) / r + 0.4f)); });
        const float y = edge + r * 0.06f * side;
        const float reach = std::sqrt(std::max(1 - (y / cover) * (y / cover), 0.0f)) * cover;
        p.Line(c + Vec2{-reach, y + slant * outside}, c + Vec2{reach, y - slant * outside}, r * 0.1f, eye.rim);
    };
    if (eye.upper > 0) lid(eye.upper, 1, eye.slant);
    if (eye.lower > 0) lid(eye.lower, -1, 0);
}

// at is the height of the two ends; the middle lies bow above it.
void PaintClosedEye(Painting& p, Vec2 at, float width, float bow, Color line) {
    std::vector<Vec2> path;
    for (int i = 0; i <= 10; ++i) {
        const float x = -1 + float(i) / 5;
        path.push_back(at + Vec2{x * width / 2, bow * (1 - x * x)});
    }
    p.Stroke(path, width * 0.12f, line, 0.8f);
}

void Brow(Painting& p, Vec2 inner, Vec2 outer, float width, Color color) {
    const Vec2 middle = (inner + outer) / 2 + Vec2{0, width * 0.6f};
    const Vec2 path[] = {inner, middle, outer};
    p.Stroke(path, width, color, 0.8f);
}

void Mouth(Painting& p, Vec2 middle, float width, float smile, float open, Color line) {
    std::vector<Vec2> upper, lower;
    for (int i = 0; i <= 12; ++i) {
        const float x = -1 + float(i) / 6, bow = (1 - x * x);
        upper.push_back(middle + Vec2{x * width / 2, -smile * bow});
        lower.push_back(middle + Vec2{x * width / 2, -(smile + open) * bow});
    }
    // The lower lip is added backwards to close the ring; forwards, the outline would cross
    // itself. With open at 0 both lips would coincide, so one line is enough.
    if (open > 0) {
        Polygon inside(upper.begin(), upper.end());
        inside.insert(inside.end(), lower.rbegin(), lower.rend());
        p.Fill(inside, {Rgb(0x5a1430), Rgb(0xb84a58)});
    }
    p.Stroke(upper, 8, line, 0.8f);
    if (open > 0) p.Stroke(lower, 6, line, 0.8f);
}

}  // namespace game::portrait
