#pragma once
// Noise from 0 to 1: the same place always gives the same value, on every thread.

#include <cmath>
#include <cstdint>

namespace engine {

inline float HashNoise(int x, int y = 0, int seed = 0) {
    auto n = uint32_t(x) * 374761393u + uint32_t(y) * 668265263u + uint32_t(seed) * 2246822519u;
    n = (n ^ (n >> 13)) * 1274126177u;
    return float((n ^ (n >> 16)) & 0xffff) / 65535;
}

// Smooth noise: interpolates between random values at whole x and y.
inline float SmoothNoise(float x, float y, int seed = 0) {
    const float left = std::floor(x), low = std::floor(y);
    const auto ease = [](float t) { return t * t * (3 - 2 * t); };
    const float across = ease(x - left), up = ease(y - low);
    const int i = int(left), j = int(low);
    const float a = HashNoise(i, j, seed), b = HashNoise(i + 1, j, seed);
    const float c = HashNoise(i, j + 1, seed), d = HashNoise(i + 1, j + 1, seed);
    return a + (b - a) * across + (c - a) * up + (a - b - c + d) * across * up;
}

// Large bumps with smaller ones on them, as in clouds and hills.
inline float CloudNoise(float x, float y, int seed = 0, int octaves = 4) {
    float sum = 0, part = 1, all = 0;
    for (int i = 0; i < octaves; ++i, x *= 2.03f, y *= 2.03f, part /= 2) {
        sum += part * SmoothNoise(x, y, seed + i);
        all += part;
    }
    return sum / all;
}

}  // namespace engine
