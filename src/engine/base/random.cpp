/*
 * Rolls repeatable numbers from 55 stored ones. The constructor spreads the seed over them, and
 * each Next() replaces one with its difference from another. The other draws scale what Next()
 * returns, so they all advance one sequence.
 */
#include "engine/base/random.h"

#include <random>

namespace engine {
namespace {

constexpr std::int32_t kModulus = 2147483647;
constexpr std::int32_t kSeedBase = 161803398;

// Returns a - b, brought back into range. It subtracts unsigned numbers, because signed ones overflow with large seeds.
std::int32_t Difference(std::int32_t a, std::int32_t b) {
    const auto difference = static_cast<std::int32_t>(std::uint32_t(a) - std::uint32_t(b));
    return difference < 0 ? difference + kModulus : difference;
}

}  // namespace

Random::Random(std::int32_t seed) {
    // -INT32_MIN would overflow. Seeds 5 and -5 give the same numbers.
    const std::int32_t size = seed == INT32_MIN ? INT32_MAX : seed < 0 ? -seed : seed;
    std::int32_t last = kSeedBase - size, next = 1;
    state_[55] = last;
    for (int i = 1; i < 55; ++i) {
        // 21 and 55 share no factor, so the places 21, 42, 8 and so on cover each index from 1 to
        // 54 once.
        std::int32_t& place = state_[size_t(21 * i % 55)];
        place = next;
        next = Difference(last, next);
        last = place;
    }
    for (int round = 0; round < 4; ++round)
        for (int i = 1; i < 56; ++i)
            state_[size_t(i)] = Difference(state_[size_t(i)], state_[size_t(1 + (i + 30) % 55)]);
}

int Random::Next() {
    first_ = first_ % 55 + 1;
    second_ = second_ % 55 + 1;
    std::int32_t value = Difference(state_[size_t(first_)], state_[size_t(second_)]);
    if (value == kModulus) --value;
    return state_[size_t(first_)] = value;
}

double Random::NextDouble() {
    return double(Next()) / kModulus;
}

int Random::Next(int below) {
    return Next(0, below);
}

int Random::Next(int min, int below) {
    // An empty range draws nothing, so the sequence doesn't advance.
    if (below <= min) return min;
    // 64 bits, because the distance from INT32_MIN to INT32_MAX doesn't fit an int.
    const std::int64_t count = std::int64_t(below) - min;
    return int(min + std::int64_t(NextDouble() * double(count)));
}

float Random::NextFloat(float min, float max) {
    // The largest draw is kModulus - 1, so the part can be exactly 1.
    const double part = double(Next()) / (kModulus - 1);
    return float(min + (double(max) - min) * part);
}

Random& SharedRandom() {
    static Random shared(static_cast<std::int32_t>(std::random_device()()));
    return shared;
}

void SeedSharedRandom(std::int32_t seed) {
    SharedRandom() = Random(seed);
}

}  // namespace engine
