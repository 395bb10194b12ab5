#pragma once
// Returns by how much the ability of a creature would grow. Screens show abilities truncated to tenths of a percent, so
// this compares the truncated values. That way the numbers on the screen add up, for example 6.6% + 1.7% = 8.3%.

#include <cmath>

namespace game {

inline float AbilityGain(float now, float then) {
    const auto tenths = [](float part) { return std::floor(double(part * 100) * 10); };
    const double gain = tenths(then) - tenths(now);
    return gain > 0 ? float((gain + 0.5) / 1000) : 0;  // + 0.5, since screens truncate it again
}

}  // namespace game
