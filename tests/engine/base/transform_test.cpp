/*
 * Checks rotations and matrices by undoing what they did, with a tolerance for the rounding of
 * floats.
 */
#include "engine/base/transform.h"

#include <gtest/gtest.h>

using namespace engine;

TEST(Transform, EulerAnglesSurviveTheRoundTrip) {
    // The angles come back between 0 and 360, so 350 must not turn into -10.
    for (const Vec3 angles : {Vec3(0, 0, 0), Vec3(10, 200, 300), Vec3(350, 5, 90), Vec3(0, 0, 180)}) {
        const Vec3 back = Quaternion::Euler(angles).EulerAngles();
        EXPECT_NEAR(back.x, angles.x, 0.01f);
        EXPECT_NEAR(back.y, angles.y, 0.01f);
        EXPECT_NEAR(back.z, angles.z, 0.01f);
    }
}

TEST(Transform, InverseMapsPointsBack) {
    const Matrix placed = Matrix::Placed({3, 4, 5}, Quaternion::Euler({20, 30, 40}), {-2, 1, 0.5f});
    const Vec3 back = placed.Inverse() * (placed * Vec3(7, 8, 9));
    EXPECT_NEAR(Length(back - Vec3(7, 8, 9)), 0, 0.001f);
}
