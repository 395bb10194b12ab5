/*
 * Computes Euler angles from a quaternion and inverts affine matrices.
 */
#include "engine/base/transform.h"

#include <numbers>

namespace engine {

Vec3 Quaternion::EulerAngles() const {
    constexpr float kDegrees = 180.0f / std::numbers::pi_v<float>;
    const float sin_x = 2 * (w * x - y * z);
    Vec3 angles;
    // Rounding can push sin_x slightly past 1, where asin would give NaN; this branch catches that
    // too.
    if (std::abs(sin_x) > 0.99999f) {  // straight up or down: y and z turn about the same axis, so z is set to 0
        angles = {std::copysign(90.0f, sin_x), 2 * std::atan2(y, w) * kDegrees, 0};
    } else {
        angles = {std::asin(sin_x) * kDegrees, std::atan2(2 * (w * y + x * z), 1 - 2 * (x * x + y * y)) * kDegrees,
                  std::atan2(2 * (w * z + x * y), 1 - 2 * (x * x + z * z)) * kDegrees};
    }
    // -90 becomes 270. Tiny negatives become 0, because -0.00001f + 360 would round to 360 itself.
    for (float* angle : {&angles.x, &angles.y, &angles.z})
        if (*angle < 0) *angle = *angle > -0.0001f ? 0 : *angle + 360;
    return angles;
}

Matrix Matrix::Inverse() const {
    // Divided by the volume, these cross products are the rows of the inverse, so their parts are
    // spread over its columns.
    const Vec3 a = Cross(up, forward), b = Cross(forward, right), c = Cross(right, up);
    const float volume = Dot(right, a);
    const float scale = volume != 0 ? 1 / volume : 0;
    Matrix inverse{{a.x * scale, b.x * scale, c.x * scale},
                   {a.y * scale, b.y * scale, c.y * scale},
                   {a.z * scale, b.z * scale, c.z * scale},
                   {}};
    inverse.origin = -inverse.Direction(origin);
    return inverse;
}

}  // namespace engine
