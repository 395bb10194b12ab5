/*
 * Pins the generator's sequence for one seed and checks ranges, distribution and the shared
 * generator. The statistical tests use fixed seeds, so they can't fail by chance from one run to
 * the next.
 */
#include "engine/base/random.h"

#include <gtest/gtest.h>

#include <vector>

namespace engine {
namespace {

// Rewards and daily offers are rolled again from the same seed, so these numbers must never change.
TEST(Random, SeedAlwaysGivesTheSameNumbers) {
    Random random(1);
    std::vector<int> numbers;
    for (int i = 0; i < 10; ++i) numbers.push_back(random.Next());
    EXPECT_EQ(numbers, (std::vector<int>{534011718, 237820880, 1002897798, 1657007234, 1412011072, 929393559, 760389092,
                                         2026928803, 217468053, 1379662799}));
}

TEST(Random, TakesEverySeedAndStaysInRange) {
    // INT32_MIN has no positive counterpart in an int, so a seed can't simply be negated.
    for (int seed : {0, 1, -1, 161803398, 161803399, INT32_MAX, INT32_MIN}) {
        Random random(seed);
        double sum = 0;
        for (int i = 0; i < 10000; ++i) {
            const double value = random.NextDouble();
            ASSERT_GE(value, 0);
            ASSERT_LT(value, 1);
            sum += value;
        }
        // The mean of 10,000 even draws strays by about 0.003, so 0.02 is generous.
        EXPECT_NEAR(sum / 10000, 0.5, 0.02) << seed;
    }
}

TEST(Random, CoversARangeWithoutItsUpperEnd) {
    Random random(7);
    std::vector<int> hits(4);
    // Adding 1 maps -1 to 2 onto the indices 0 to 3; at() throws for anything outside.
    for (int i = 0; i < 4000; ++i) ++hits.at(size_t(random.Next(-1, 3) + 1));
    for (int count : hits) EXPECT_NEAR(count, 1000, 150);
    EXPECT_EQ(random.Next(5, 5), 5);
    for (int i = 0; i < 100; ++i) EXPECT_GE(random.Next(INT32_MIN, INT32_MAX), INT32_MIN);  // the width exceeds an int
}

TEST(Random, SeedingTheSharedGeneratorMakesAllUnseededNumbersRepeatable) {
    const auto draw = [] {
        SeedSharedRandom(42);
        // Braces evaluate their elements from left to right, so both calls draw in the same order.
        return std::vector<double>{double(RandomInt(0, 1000)), RandomFloat(-1, 1), RandomDouble(),
                                   double(RandomSeed())};
    };
    EXPECT_EQ(draw(), draw());
}

}  // namespace
}  // namespace engine
