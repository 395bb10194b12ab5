#pragma once
// By how much the value of a creature's class would grow. It is the difference of what the player reads, and that ends
// with tenths of a per cent: 6.6% and 1.7% more are 8.3%.

#include <cmath>

namespace game {

inline float AbilityGain(float now, float then) {
    const auto tenths = [](float part) { return std::floor(double(part * 100) * 10); };  // the rest is cut off
    const double gain = tenths(then) - tenths(now);
    return gain > 0 ? float((gain + 0.5) / 1000) : 0;  // the half is cut off, too, and none is lost by rounding
}

}  // namespace game
