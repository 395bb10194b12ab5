#pragma once
// Awaitables for the state of an animator. A dialogue uses them to wait until a box has opened, for example.

#include <string>
#include <utility>

#include "engine/anim/animator.h"

namespace game {

// Waits until the animator is in the state. The wait also ends if the animator is inactive or destroyed, or after a few
// seconds.
inline auto UntilInState(engine::Ref<engine::Animator> animator, std::string state) {
    constexpr float kLongestAnimation = 3;  // seconds
    return engine::UntilOrTimeout(kLongestAnimation, [animator, state = std::move(state)] {
        return !animator || !animator->IsActiveAndEnabled() || animator->IsIn(state);
    });
}

// Waits until the animator has been in the state and has left it again, or is destroyed.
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
