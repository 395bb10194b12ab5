#pragma once
// What a conversation waits for can fail to come: a screen was left, a name was changed. Then it goes on without it,
// and the player isn't stuck.

#include <string>

#include "engine/base/log.h"
#include "engine/core/task.h"

namespace game {

// Whether the condition held in time. `what` says in the log what never came.
template <class Condition>
engine::Task<bool> PatientlyUntil(Condition condition, std::string what) {
    constexpr float kPatience = 30;
    const bool came = co_await engine::UntilOrTimeout(kPatience, std::move(condition));
    if (!came) engine::LogWarning("A conversation goes on without " + what);
    co_return came;
}

}  // namespace game
