#pragma once
// Placements in two dimensions: where the x axis, the y axis and the origin of an object's own space go. y points up,
// but down in the pixels of a PixelDevice.

#include "engine/base/transform.h"

namespace engine {

struct Affine {
    Vec2 right{1, 0}, up{0, 1}, origin;

    Affine() = default;
    Affine(Vec2 right, Vec2 up, Vec2 origin) : right(right), up(up), origin(origin) {}
    Affine(const Matrix& m) : right(m.right.XY()), up(m.up.XY()), origin(m.origin.XY()) {}  // drops z

    static Affine Moved(Vec2 by) { return {{1, 0}, {0, 1}, by}; }
    static Affine Scaled(float x, float y) { return {{x, 0}, {0, y}, {}}; }
    static Affine Rotated(float degrees) {
        const float angle = degrees * 0.0174532925f, c = std::cos(angle), s = std::sin(angle);
        return {{c, s}, {-s, c}, {}};
    }

    Vec2 Direction(Vec2 v) const { return right * v.x + up * v.y; }
    Vec2 operator*(Vec2 point) const { return Direction(point) + origin; }
    friend Affine operator*(const Affine& a, const Affine& b) {
        return {a.Direction(b.right), a.Direction(b.up), a * b.origin};
    }
    Affine Inverse() const {
        const float area = right.x * up.y - right.y * up.x;
        if (area == 0) return {{}, {}, {}};
        const Vec2 r{up.y / area, -right.y / area}, u{-up.x / area, right.x / area};
        return {r, u, -(r * origin.x + u * origin.y)};
    }
    bool operator==(const Affine&) const = default;
};

// Fits an area of `units` into a picture of `pixels`, centred, with bars where their proportions differ.
inline Affine FitView(Vec2 units, Vec2 pixels) {
    const float scale = std::min(pixels.x / units.x, pixels.y / units.y);
    return {{scale, 0}, {0, scale}, (pixels - units * scale) / 2};
}

}  // namespace engine
