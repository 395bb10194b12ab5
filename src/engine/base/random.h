#pragma once
// Chance. `Random` repeats its numbers for a seed, on every machine and for good: rolls are replayed with it, so its
// sequence is part of the rules. Everything that is not replayed draws from one shared source, which tests can seed.

#include <array>
#include <cstdint>

namespace engine {

// Knuth's subtractive generator. Pass it on by reference; a copy repeats the numbers that follow.
class Random {
public:
    explicit Random(std::int32_t seed);

    int Next();                             // 0 to below 2^31 - 1
    int Next(int below);                    // 0 to below `below`; 0 when there is no such number
    int Next(int min, int below);           // `min` to below `below`; `min` when there is no such number
    double NextDouble();                    // 0 to below 1
    float NextFloat(float min, float max);  // both ends included

private:
    std::array<std::int32_t, 56> state_{};  // the first place stays unused
    int first_ = 0, second_ = 21;
};

// The shared source. Starts unpredictably.
Random& SharedRandom();
void SeedSharedRandom(std::int32_t seed);

inline int RandomInt(int min, int below) {
    return SharedRandom().Next(min, below);
}
inline float RandomFloat(float min, float max) {
    return SharedRandom().NextFloat(min, max);
}
inline double RandomDouble() {
    return SharedRandom().NextDouble();
}
// A seed for a generator of one's own. Drawn from the shared source, so that seeding that one fixes all.
inline std::int32_t RandomSeed() {
    return SharedRandom().Next();
}

}  // namespace engine
