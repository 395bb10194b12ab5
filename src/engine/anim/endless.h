#pragma once
// For what sways and drifts for ever, such as weather: scaled seconds as a float that still tells one frame from the
// next when the game has been open for days. It begins anew after two hours, at a moment in which most waves do, too.

#include <cmath>
#include <numbers>

#include "engine/core/clock.h"

namespace engine {

inline float EndlessTime() {
    constexpr double kRound = 2000 * std::numbers::pi;
    return float(std::fmod(Clock::Now(), kRound));
}

}  // namespace engine
