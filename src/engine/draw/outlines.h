#pragma once
// Shapes as signed distances, for painters (see painting.h). An outline returns how far a point lies outside of it, and
// a negative number inside. So the greater value of two outlines gives their intersection, the lesser one their union,
// and adding a number makes a shape smaller.

#include <functional>

#include "engine/base/math.h"

namespace engine {

using Outline = std::function<float(Vec2)>;

namespace outlines {

// Rises smoothly from 0 at `from` to 1 at `to`; `from` may be the greater one.
inline float Ease(float from, float to, float value) {
    const float t = Clamp01((value - from) / (to - from));
    return t * t * (3 - 2 * t);
}

// Turns a point clockwise about the origin. An outline that is given this point in place of `at` appears turned
// counter-clockwise.
inline Vec2 Turned(Vec2 at, float degrees) {
    const float angle = degrees * kToRadians, c = std::cos(angle), s = std::sin(angle);
    return {at.x * c + at.y * s, at.y * c - at.x * s};
}

inline float Circle(Vec2 at, float radius) {
    return Length(at) - radius;
}

// `half` is half the box's width and height, including the round corners.
inline float Box(Vec2 at, Vec2 half, float round = 0) {
    const Vec2 out{std::abs(at.x) - half.x + round, std::abs(at.y) - half.y + round};
    return Length(Vec2{std::max(out.x, 0.0f), std::max(out.y, 0.0f)}) + std::min(std::max(out.x, out.y), 0.0f) - round;
}

inline float Segment(Vec2 at, Vec2 from, Vec2 to, float radius) {
    const Vec2 way = to - from;
    const float along = Clamp01(Dot(at - from, way) / std::max(Dot(way, way), 1e-9f));
    return Length(at - from - way * along) - radius;
}

// A regular polygon with one corner at the top.
inline float Regular(Vec2 at, int sides, float radius, float round = 0) {
    const float step = 2 * kPi / float(sides), inner = (radius - round) * std::cos(step / 2);
    float angle = std::atan2(at.x, at.y);
    angle -= step * (std::floor(angle / step) + 0.5f);
    const Vec2 folded = Vec2{std::sin(angle), std::cos(angle)} * Length(at);
    const float half = inner * std::tan(step / 2);
    return std::copysign(Length(folded - Vec2{std::clamp(folded.x, -half, half), inner}), folded.y - inner) - round;
}

// A star with one point at the top. `sharp` lies between 2, which makes the star a polygon, and the number of points,
// which makes the points thin needles.
inline float Star(Vec2 at, int points, float radius, float sharp = 3, float round = 0) {
    radius -= round;
    const float half = kPi / float(points), edge = kPi / sharp;
    const Vec2 tip{std::cos(half), std::sin(half)}, side{std::cos(edge), std::sin(edge)};
    const float angle = std::atan2(at.x, at.y), folded = angle - 2 * half * std::floor(angle / (2 * half)) - half;
    Vec2 p = Vec2{std::cos(folded), std::abs(std::sin(folded))} * Length(at) - tip * radius;
    p += side * std::clamp(-Dot(p, side), 0.0f, radius * tip.y / side.y);
    return std::copysign(Length(p), p.x) - round;
}

// A drop that narrows upwards, from a circle around the origin to a small one with the radius `tip`, `height` above it.
inline float Drop(Vec2 at, float radius, float tip, float height) {
    at.x = std::abs(at.x);
    const float b = (radius - tip) / height, a = std::sqrt(1 - b * b), along = Dot(at, Vec2{-b, a});
    if (along < 0) return Length(at) - radius;
    if (along > a * height) return Length(at - Vec2{0, height}) - tip;
    return Dot(at, Vec2{a, b}) - radius;
}

}  // namespace outlines
}  // namespace engine
