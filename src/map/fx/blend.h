#pragma once
// Values of the map that glide to a goal: the nearer they are, the slower. A new goal turns a glide that is under way.

#include "engine/core/clock.h"
#include "engine/core/task.h"

namespace game {

// One frame on the way; true when it is there, exactly.
inline bool BlendStep(float& value, float goal, float rate) {
    constexpr float kNear = 0.01f;
    if (std::abs(value - goal) > kNear) value = engine::Lerp(value, goal, engine::Clock::Delta() * rate);
    if (std::abs(value - goal) > kNear) return false;
    value = goal;
    return true;
}

}  // namespace game
