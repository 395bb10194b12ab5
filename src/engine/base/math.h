#pragma once
// Points, rectangles, colours and angles, and calculations with them. Single precision throughout.

#include <algorithm>
#include <cmath>
#include <cstdint>
#include <type_traits>

namespace engine {

struct Vec2 {
    float x = 0, y = 0;
    friend Vec2 operator+(Vec2 a, Vec2 b) { return {a.x + b.x, a.y + b.y}; }
    friend Vec2 operator-(Vec2 a, Vec2 b) { return {a.x - b.x, a.y - b.y}; }
    friend Vec2 operator*(Vec2 a, Vec2 b) { return {a.x * b.x, a.y * b.y}; }
    friend Vec2 operator*(Vec2 a, float s) { return {a.x * s, a.y * s}; }
    friend Vec2 operator/(Vec2 a, float s) { return {a.x / s, a.y / s}; }
    Vec2 operator-() const { return {-x, -y}; }
    Vec2& operator+=(Vec2 b) { return *this = *this + b; }
    Vec2& operator-=(Vec2 b) { return *this = *this - b; }
    bool operator==(const Vec2&) const = default;
};

struct Vec3 {
    float x = 0, y = 0, z = 0;
    Vec3() = default;
    constexpr Vec3(float x, float y, float z = 0) : x(x), y(y), z(z) {}
    constexpr Vec3(Vec2 v) : x(v.x), y(v.y) {}
    Vec2 XY() const { return {x, y}; }
    friend Vec3 operator+(Vec3 a, Vec3 b) { return {a.x + b.x, a.y + b.y, a.z + b.z}; }
    friend Vec3 operator-(Vec3 a, Vec3 b) { return {a.x - b.x, a.y - b.y, a.z - b.z}; }
    friend Vec3 operator*(Vec3 a, Vec3 b) { return {a.x * b.x, a.y * b.y, a.z * b.z}; }
    friend Vec3 operator*(Vec3 a, float s) { return {a.x * s, a.y * s, a.z * s}; }
    friend Vec3 operator/(Vec3 a, float s) { return {a.x / s, a.y / s, a.z / s}; }
    Vec3 operator-() const { return {-x, -y, -z}; }
    Vec3& operator+=(Vec3 b) { return *this = *this + b; }
    Vec3& operator-=(Vec3 b) { return *this = *this - b; }
    bool operator==(const Vec3&) const = default;
};

struct Rect {
    float x = 0, y = 0, width = 0, height = 0;  // x, y: the corner with the least coordinates
    float Right() const { return x + width; }
    float Top() const { return y + height; }
    Vec2 Center() const { return {x + width / 2, y + height / 2}; }
    Vec2 Size() const { return {width, height}; }
    bool Contains(Vec2 p) const { return p.x >= x && p.x < Right() && p.y >= y && p.y < Top(); }
    bool operator==(const Rect&) const = default;
};

struct Color {
    float r = 1, g = 1, b = 1, a = 1;
    Color() = default;
    constexpr Color(float r, float g, float b, float a = 1) : r(r), g(g), b(b), a(a) {}
    friend Color operator*(Color c, Color d) { return {c.r * d.r, c.g * d.g, c.b * d.b, c.a * d.a}; }
    Color WithAlpha(float alpha) const { return {r, g, b, alpha}; }
    bool operator==(const Color&) const = default;
};

inline float Dot(Vec3 a, Vec3 b) {
    return a.x * b.x + a.y * b.y + a.z * b.z;
}
inline float Dot(Vec2 a, Vec2 b) {
    return a.x * b.x + a.y * b.y;
}
inline float Length(Vec2 v) {
    return std::sqrt(v.x * v.x + v.y * v.y);
}
inline float Length(Vec3 v) {
    return std::sqrt(Dot(v, v));
}
inline Vec3 Cross(Vec3 a, Vec3 b) {
    return {a.y * b.z - a.z * b.y, a.z * b.x - a.x * b.z, a.x * b.y - a.y * b.x};
}

inline float Clamp01(float t) {
    return std::clamp(t, 0.0f, 1.0f);
}
template <class T>
T LerpUnclamped(T a, T b, float t) {
    return a + (b - a) * t;
}
template <class T>
T Lerp(T a, T b, float t) {
    return LerpUnclamped(a, b, Clamp01(t));
}
// Multiplies the brightness and keeps the alpha.
inline Color Times(Color color, float light) {
    return {color.r * light, color.g * light, color.b * light, color.a};
}
// Adds `amount` times the light and keeps the alpha.
inline Color Lit(Color color, Color light, float amount) {
    return {color.r + light.r * amount, color.g + light.g * amount, color.b + light.b * amount, color.a};
}
inline Color Lerp(Color a, Color b, float t) {
    return {Lerp(a.r, b.r, t), Lerp(a.g, b.g, t), Lerp(a.b, b.b, t), Lerp(a.a, b.a, t)};
}

constexpr float kPi = 3.14159265f, kToRadians = kPi / 180, kToDegrees = 180 / kPi;

template <class T>
float Distance(T a, T b) {
    return Length(a - b);
}
// Scales the vector to length 1; returns zero if its length is nearly 0.
template <class T>
T Normalized(T v) {
    const float length = Length(v);
    return length > 1e-5f ? v / length : T();
}

// Whether the numbers are equal apart from a few rounding errors.
inline bool Approximately(float a, float b) {
    return std::abs(a - b) < std::max(1e-6f * std::max(std::abs(a), std::abs(b)), 1e-37f);
}

// Returns where `value` lies between a and b, from 0 to 1; 0 if a equals b.
inline float InverseLerp(float a, float b, float value) {
    return a == b ? 0 : Clamp01((value - a) / (b - a));
}

// Moves towards the target by at most `step`.
inline float MoveTowards(float from, float to, float step) {
    return std::abs(to - from) <= step ? to : from + std::copysign(step, to - from);
}
template <class T>
T MoveTowards(T from, T to, float step) {
    const float distance = Distance(from, to);
    return distance <= step || distance == 0 ? to : from + (to - from) * (step / distance);
}

// Wraps the value, which may be negative, into the range from 0 to `length`.
inline float Wrap(float value, float length) {
    return value - std::floor(value / length) * length;
}
// Returns the shortest turn from one direction to another, -180 to 180 degrees.
inline float DeltaAngle(float from, float to) {
    const float turn = Wrap(to - from, 360);
    return turn > 180 ? turn - 360 : turn;
}
// Returns the angle between two directions in degrees, positive if the turn is counter-clockwise.
inline float SignedAngle(Vec2 from, Vec2 to) {
    return std::atan2(from.x * to.y - from.y * to.x, Dot(from, to)) * kToDegrees;
}
// Returns the angle between two directions in space, in degrees. It is positive if `axis` points to the same side as
// Cross(from, to).
inline float SignedAngle(Vec3 from, Vec3 to, Vec3 axis) {
    const Vec3 cross = Cross(from, to);
    return std::copysign(std::atan2(Length(cross), Dot(from, to)), Dot(axis, cross)) * kToDegrees;
}

// Moves towards the target like a critically damped spring, without overshooting. From rest, it covers about 60 % of
// the way in `smooth_time` seconds. The caller keeps `velocity` for the next call. `step` is in seconds. Takes numbers
// and vectors.
template <class T>
T SmoothDamp(T from, T to, T& velocity, float smooth_time, float step) {
    if (step <= 0) return from;
    const float omega = 2 / std::max(0.0001f, smooth_time), x = omega * step;
    const float decay = 1 / (1 + x + 0.48f * x * x + 0.235f * x * x * x);
    const T change = from - to, pull = (velocity + change * omega) * step;
    const T next = to + (change + pull) * decay;
    const auto ahead = [](T a, T b) {
        if constexpr (std::is_same_v<T, float>)
            return a * b;
        else
            return Dot(a, b);
    };
    if (ahead(to - from, next - to) > 0) {  // it would overshoot
        velocity = T();
        return to;
    }
    velocity = (velocity - pull * omega) * decay;
    return next;
}

}  // namespace engine
