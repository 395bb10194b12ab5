/*
 * Shows one of two objects as the card's upper side, and turns the card by squeezing its width,
 * with the swap at the narrowest moment.
 */
#include "engine/ui/flip_card.h"

#include "engine/anim/motion.h"

namespace engine {

void FlipCard::OnEnable() {
    UiComponent::OnEnable();
    ShowFront(front_up_);
}

void FlipCard::ShowFront(bool up) {
    front_up_ = up;
    if (front_) front_->SetActive(up);
    if (back_) back_->SetActive(!up);
}

Async<void> FlipCard::Turn() {
    constexpr float kFlipSeconds = 0.42f;
    return Motion::Act(this, "turn", kFlipSeconds, [self = Ref<FlipCard>(this), up = !front_up_](float way) {
        constexpr float kLift = 0.07f, kEdge = 0.02f;  // halfway: how much larger the card is, and how wide it still is
        const float turned = Apply(Ease::InOut, way) * kPi, lift = 1 + kLift * std::sin(turned);
        // At pi / 2 the cosine is 0, so the width is 0.02 * 1.07, about 0.021, which hides the
        // swap. The test of front_up_ keeps later steps from repeating it.
        if (self && turned >= kPi / 2 && self->front_up_ != up) self->ShowFront(up);
        return Pose{.scale = {std::max(std::abs(std::cos(turned)), kEdge) * lift, lift}};
    });
}

}  // namespace engine
