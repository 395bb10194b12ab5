#pragma once
// Waits for the state of an animator. A conversation goes on because a box has opened or closed.

#include <string>
#include <utility>

#include "engine/anim/animator.h"

namespace game {

// Until the animator is in the state; tested at once. An animation that never gets there holds nobody up for long.
inline auto UntilInState(engine::Ref<engine::Animator> animator, std::string state) {
    constexpr float kLongestAnimation = 3;
    return engine::UntilOrTimeout(kLongestAnimation, [animator, state = std::move(state)] {
        return !animator || !animator->IsActiveAndEnabled() || animator->IsIn(state);
    });
}

// Until the animator has been in the state and has left it.
class WaitForAnimStateToExit final : public engine::task::Polled {
public:
    WaitForAnimStateToExit(engine::Ref<engine::Animator> animator, std::string state)
        : animator_(std::move(animator)), state_(std::move(state)) {}
    bool Done() override {
        if (!animator_) return true;
        if (!animator_->IsIn(state_)) return was_in_;
        was_in_ = true;
        return false;
    }

private:
    engine::Ref<engine::Animator> animator_;
    std::string state_;
    bool was_in_ = false;
};

}  // namespace game
