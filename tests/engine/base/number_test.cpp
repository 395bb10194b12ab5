/*
 * Checks rounding and conversion to integers, including values that no integer type here can hold.
 */
#include "engine/base/number.h"

#include <gtest/gtest.h>

#include <cmath>

#include "engine/base/log.h"

namespace engine {
namespace {

TEST(Number, HalvesAreRoundedToEven) {
    EXPECT_EQ(RoundToInt(2.5), 2);
    EXPECT_EQ(RoundToInt(3.5f), 4);
    EXPECT_EQ(RoundToInt(-0.5), 0);
    EXPECT_EQ(FloorToInt(-1.5), -2);
    EXPECT_EQ(CeilToInt(-1.5), -1);
    EXPECT_EQ(ToInt(-1.9), -1);
    // 62.5 thousandths is an exact tie, so it goes to the even 62.
    EXPECT_DOUBLE_EQ(RoundToDecimals(0.0625, 3), 0.062);
}

TEST(Number, NonFiniteNumbersGiveZeroAndALogLine) {
    LogCapture log;
    EXPECT_EQ(ToInt(INFINITY), 0);
    EXPECT_EQ(RoundToInt(std::nan("")), 0);
    EXPECT_EQ(log.Count(LogLevel::Warning), 2);
}

TEST(Number, NumbersOutOfRangeGiveTheLimit) {
    // This is 2^31, one more than the maximum; a plain cast would be undefined behaviour.
    EXPECT_EQ(ToInt(2147483648.0f), INT32_MAX);
    EXPECT_EQ(ToInt(-1e20), INT32_MIN);
    // Still below the limit, so the fraction is cut off.
    EXPECT_EQ(ToInt(2147483646.5), 2147483646);
    EXPECT_EQ(ToInt<std::int64_t>(9.3e18), INT64_MAX);
    EXPECT_EQ(ToInt<std::uint32_t>(-1.0f), 0u);
    EXPECT_EQ(ToInt<std::uint32_t>(4294967296.0f), UINT32_MAX);
    EXPECT_EQ(ToInt<std::uint8_t>(254.9), 254);
}

}  // namespace
}  // namespace engine
