/*
 * Steps the loop by hand and checks how Clock turns real time into game time under a scale, short
 * slowdowns and scoped pauses.
 */
#include "engine/core/clock.h"

#include "engine/anim/endless.h"
#include "engine/core/engine_test.h"

using namespace engine;

namespace {

using ClockTest = EngineTest;

TEST_F(ClockTest, HitStopLastsItsRealTimeAtDoubleSpeed) {
    Clock::SetScale(2);
    const double start = Clock::Now();
    Clock::Slow(0, 0.06f);
    Clock::Slow(0.5f, 0.1f);
    for (int i = 0; i < 5; ++i) Loop::Step(0.05);
    // Of the 0.25 s, 0.06 s pass at speed 0, 0.04 s at speed 1 (half of 2), and 0.15 s at speed 2.
    EXPECT_NEAR(Clock::Now() - start, 0.04 + 0.3, 1e-6);
    EXPECT_NEAR(Clock::Delta(), 0.1f, 1e-6f);
    EXPECT_EQ(Clock::Scale(), 2);
}

TEST_F(ClockTest, PauseEndsWhenItsTimeFactorIsDestroyed) {
    Clock::SetScale(1.25f);
    {
        Clock::TimeFactor paused(0);
        // The pause must pass to `moved` and end once with it, leaving the plain scale of 1.25.
        const Clock::TimeFactor moved = std::move(paused);
        Loop::Step();
        EXPECT_EQ(Clock::Delta(), 0);
        EXPECT_GT(Clock::RealDelta(), 0);
    }
    EXPECT_EQ(Clock::Pace(), 1.25f);
}

TEST_F(ClockTest, EndlessTimeStaysPreciseAfterDays) {
    // 30 days are 2,592,000 s, where neighbouring floats lie 0.25 s apart, too coarse to show a
    // frame of 1/60 s.
    Clock::Advance(30 * 86400);
    for (int frame = 0; frame < 5; ++frame) {
        const float before = EndlessTime();
        Loop::Step(1 / 60.0);
        EXPECT_NEAR(EndlessTime() - before, 1 / 60.0f, 1e-3f);
    }
}

}  // namespace
