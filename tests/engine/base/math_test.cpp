/*
 * Checks angles, damped movement and small helpers, above all at zero, at the target and across
 * the 0/360 seam.
 */
#include "engine/base/math.h"

#include <gtest/gtest.h>

namespace engine {
namespace {

TEST(Math, AnglesAreSignedAndTakeTheShorterWay) {
    EXPECT_FLOAT_EQ(SignedAngle(Vec2(1, 0), Vec2(0, 1)), 90);
    EXPECT_FLOAT_EQ(SignedAngle(Vec2(0, 1), Vec2(1, 0)), -90);
    // The axis points along -z, which turns the sign of the same quarter turn around.
    EXPECT_FLOAT_EQ(SignedAngle({1, 0, 0}, {0, 1, 0}, {0, 0, -1}), -90);
    EXPECT_FLOAT_EQ(DeltaAngle(350, 10), 20);
    EXPECT_FLOAT_EQ(DeltaAngle(10, 350), -20);
}

TEST(Math, SmoothDampArrivesWithoutOvershooting) {
    Vec2 at, velocity;
    const Vec2 target{10, -5};
    float left = Distance(at, target);
    for (int i = 0; i < 120; ++i) {
        // The velocity is carried from call to call; 120 steps make two seconds.
        at = SmoothDamp(at, target, velocity, 0.3f, 1 / 60.0f);
        EXPECT_LE(Distance(at, target), left);
        left = Distance(at, target);
    }
    EXPECT_LT(left, 0.05f);
    float speed = 0;
    EXPECT_EQ(SmoothDamp(3.0f, 3.0f, speed, 0.3f, 0.1f), 3);
}

TEST(Math, MoveTowardsNormalizedWrapAndApproximatelyHandleEdgeCases) {
    EXPECT_TRUE(Approximately(0.1f + 0.2f, 0.3f));
    EXPECT_FALSE(Approximately(1, 1.0001f));
    EXPECT_TRUE(Approximately(0, 0));
    EXPECT_EQ(MoveTowards(1.0f, -5.0f, 2.0f), -1);
    // A step of 5 is longer than the way, so it ends at the target.
    EXPECT_EQ(MoveTowards(Vec2(0, 0), Vec2(0, 1), 5), Vec2(0, 1));
    // A zero vector has no direction and stays zero instead of becoming NaN.
    EXPECT_EQ(Normalized(Vec3()), Vec3());
    EXPECT_FLOAT_EQ(Wrap(-1, 3), 2);
}

}  // namespace
}  // namespace engine
