/*
 * Evaluates curves and gradients at, between and beyond their keys; outside, the nearest key's
 * value holds.
 */
#include "engine/base/curve.h"

#include <gtest/gtest.h>

namespace engine {
namespace {

TEST(Curve, GoesThroughItsKeys) {
    const Curve line = Curve::Line(1, 10, 3, 20), ease = Curve::EaseInOut(0, 0, 1, 1);
    EXPECT_FLOAT_EQ(line.At(2), 15);
    EXPECT_FLOAT_EQ(line.At(0), 10);
    EXPECT_FLOAT_EQ(line.At(9), 20);
    EXPECT_FLOAT_EQ(ease.At(0.5f), 0.5f);
    EXPECT_LT(ease.At(0.1f), 0.05f);
    // The infinite tangent makes a step: 1 holds until time 1 is reached.
    const Curve step{{{0, 1, 0, INFINITY}, {1, 5}}};
    EXPECT_EQ(step.At(0.99f), 1);
    EXPECT_EQ(step.At(1), 5);
    EXPECT_EQ(Curve().At(1), 0);
}

TEST(ColorGradient, ColourAndAlphaHaveTheirOwnKeys) {
    // At 0.25 alpha is halfway to its key at 0.5, the colour a quarter of the way to blue.
    const ColorGradient gradient{{{0, {1, 0, 0}}, {1, {0, 0, 1}}}, {{0, 1}, {0.5f, 0}}};
    EXPECT_EQ(gradient.At(0.25f), Color(0.75f, 0, 0.25f, 0.5f));
    EXPECT_EQ(gradient.At(2), Color(0, 0, 1, 0));
    EXPECT_EQ(ColorGradient().At(0.5f), Color());
}

}  // namespace
}  // namespace engine
