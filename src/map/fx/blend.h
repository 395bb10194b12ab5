#pragma once
// Smooth transitions of values on the map. They slow down towards the goal, which can change on the way.

#include "engine/base/math.h"
#include "engine/core/clock.h"
#include "engine/core/task.h"

namespace game {

// Moves the value towards the goal by one frame. Returns true once it is exactly there.
inline bool BlendStep(float& value, float goal, float rate) {
    constexpr float kTolerance = 0.01f;
    if (std::abs(value - goal) > kTolerance) value = engine::Lerp(value, goal, engine::Clock::Delta() * rate);
    if (std::abs(value - goal) > kTolerance) return false;
    value = goal;
    return true;
}

}  // namespace game
