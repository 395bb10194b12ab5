#pragma once
// Random numbers. `Random` gives the same numbers for a seed on every machine and in every version, because rolls are
// replayed with it. For what isn't replayed there is a shared generator, which tests can seed.

#include <array>
#include <cstdint>

namespace engine {

// A variant of Knuth's subtractive generator. Pass it by reference: a copy returns the same numbers again.
class Random {
public:
    explicit Random(std::int32_t seed);

    int Next();                             // 0 to below 2^31 - 1
    int Next(int below);                    // 0 to below `below`; 0 if `below` isn't positive
    int Next(int min, int below);           // `min` to below `below`; `min` if `below` isn't greater
    double NextDouble();                    // 0 to below 1
    float NextFloat(float min, float max);  // both ends included

private:
    std::array<std::int32_t, 56> state_{};  // index 0 is unused
    int first_ = 0, second_ = 21;
};

// The shared generator, which starts with an unpredictable seed.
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
// Returns a seed for a separate generator. It is drawn from the shared one, so SeedSharedRandom determines both.
inline std::int32_t RandomSeed() {
    return SharedRandom().Next();
}

}  // namespace engine
