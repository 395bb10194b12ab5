#pragma once
// Game time for movements without an end, such as weather. It restarts at 0 every 105 minutes, so that a float can
// still tell one frame from the next after days. Sine waves don't jump at the restart if their speed, in radians per
// second, has at most three decimals.

#include <cmath>
#include <numbers>

#include "engine/core/clock.h"

namespace engine {

inline float EndlessTime() {
    constexpr double kPeriodSeconds = 2000 * std::numbers::pi;
    return float(std::fmod(Clock::Now(), kPeriodSeconds));
}

}  // namespace engine
