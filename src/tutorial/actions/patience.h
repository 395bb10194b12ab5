#pragma once
// What a dialogue waits for may never come, because the player has left a screen or an object was renamed. The dialogue
// then continues without it, so that the player isn't stuck.

#include <string>

#include "engine/base/log.h"
#include "engine/core/task.h"

namespace game {

// Returns whether the condition held in time. Otherwise logs that the dialogue continues without `missing`.
template <class Condition>
engine::Task<bool> UntilOrWarn(Condition condition, std::string missing) {
    constexpr float kTimeout = 30;  // seconds
    const bool came = co_await engine::UntilOrTimeout(kTimeout, std::move(condition));
    if (!came) engine::LogWarning("A conversation has waited too long for " + missing + ", and continues without it");
    co_return came;
}

}  // namespace game
