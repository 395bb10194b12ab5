#pragma once
// Rotations and placements in space. Angles are in degrees, applied z, then x, then y.

#include "engine/base/math.h"

namespace engine {

struct Quaternion {
    float x = 0, y = 0, z = 0, w = 1;

    static Quaternion AxisAngle(Vec3 axis, float degrees) {
        const float half = degrees * 0.00872664626f, s = std::sin(half);
        return {axis.x * s, axis.y * s, axis.z * s, std::cos(half)};
    }
    static Quaternion Euler(Vec3 degrees) {
        return AxisAngle({0, 1, 0}, degrees.y) * AxisAngle({1, 0, 0}, degrees.x) * AxisAngle({0, 0, 1}, degrees.z);
    }
    Vec3 EulerAngles() const;  // each from 0 to 360

    friend Quaternion operator*(Quaternion a, Quaternion b) {
        return {a.w * b.x + a.x * b.w + a.y * b.z - a.z * b.y, a.w * b.y - a.x * b.z + a.y * b.w + a.z * b.x,
                a.w * b.z + a.x * b.y - a.y * b.x + a.z * b.w, a.w * b.w - a.x * b.x - a.y * b.y - a.z * b.z};
    }
    Vec3 operator*(Vec3 v) const {
        const Vec3 q{x, y, z};
        const Vec3 t = Cross(q, v) * 2;
        return v + t * w + Cross(q, t);
    }
    Quaternion Inverse() const { return {-x, -y, -z, w}; }
    bool operator==(const Quaternion&) const = default;
};

// An affine transformation, stored as the vectors that the x, y and z axes and the origin are mapped to.
struct Matrix {
    Vec3 right{1, 0, 0}, up{0, 1, 0}, forward{0, 0, 1}, origin;

    static Matrix Placed(Vec3 position, Quaternion rotation, Vec3 scale) {
        return {rotation * Vec3(scale.x, 0, 0), rotation * Vec3(0, scale.y, 0), rotation * Vec3(0, 0, scale.z),
                position};
    }
    Vec3 Direction(Vec3 v) const { return right * v.x + up * v.y + forward * v.z; }
    Vec3 operator*(Vec3 point) const { return Direction(point) + origin; }
    friend Matrix operator*(const Matrix& a, const Matrix& b) {
        return {a.Direction(b.right), a.Direction(b.up), a.Direction(b.forward), a * b.origin};
    }
    Matrix Inverse() const;  // if a scale is 0, there is none: the result maps every point to the origin
};

}  // namespace engine
