#pragma once
// Points, rectangles, rotations and colours. Single precision throughout.

#include <algorithm>
#include <cmath>
#include <cstdint>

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

inline float Dot(Vec3 a, Vec3 b) { return a.x * b.x + a.y * b.y + a.z * b.z; }
inline float Length(Vec2 v) { return std::sqrt(v.x * v.x + v.y * v.y); }
inline float Length(Vec3 v) { return std::sqrt(Dot(v, v)); }
inline Vec3 Cross(Vec3 a, Vec3 b) { return {a.y * b.z - a.z * b.y, a.z * b.x - a.x * b.z, a.x * b.y - a.y * b.x}; }

inline float Clamp01(float t) { return std::clamp(t, 0.0f, 1.0f); }
template <class T>
T LerpUnclamped(T a, T b, float t) { return a + (b - a) * t; }
template <class T>
T Lerp(T a, T b, float t) { return LerpUnclamped(a, b, Clamp01(t)); }
inline Color Lerp(Color a, Color b, float t) {
    return {Lerp(a.r, b.r, t), Lerp(a.g, b.g, t), Lerp(a.b, b.b, t), Lerp(a.a, b.a, t)};
}

}  // namespace engine
