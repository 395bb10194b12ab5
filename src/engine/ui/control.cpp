#include "engine/ui/control.h"

#include "engine/core/clock.h"
#include "engine/ui/canvas.h"

namespace engine {

bool Control::IsInteractable() const {
    return interactable_ && CanvasGroup::AllowsInput(GetObject());
}

Graphic* Control::Target() const {
    return target_ ? target_.Get() : GetRect()->GetParts().graphic;
}

Control::State Control::FindState() const {
    if (!IsInteractable()) return State::Disabled;
    if (pressed_) return hovered_ ? State::Pressed : State::Normal;
    return hovered_ ? State::Hovered : State::Normal;
}

Color Control::StateColor() const {
    return state_ == State::Disabled && disabled_sprite_ ? Color() : colors_[int(state_)];
}

void Control::Enter(State state) {
    state_ = state;
    if (auto* image = disabled_sprite_ ? dynamic_cast<Image*>(Target()) : nullptr)
        image->SetStateSprite(state == State::Disabled ? disabled_sprite_ : Sprite());
    ShowState(state);
}

void Control::OnEnable() {
    UiComponent::OnEnable();
    Enter(FindState());
    if (Graphic* target = Target()) target->SetStateColor(StateColor());
}

void Control::OnDisable() {
    UiComponent::OnDisable();
    pressed_ = hovered_ = false;
    squeeze_speed_ = 0;
    GetRect()->SetDrawnScale(1);
}

void Control::Update() {
    const State state = FindState();
    if (state != state_) Enter(state);
    // In real time: buttons answer while the game is paused, too.
    const float seconds = Clock::RealDelta();
    const Color color = StateColor();
    Graphic* target = Target();
    if (target && target->StateColor() != color) {
        const float way = fade_time_ > seconds ? 1 - std::exp(-4 * seconds / fade_time_) : 1;
        const Color next = Lerp(target->StateColor(), color, way);
        const auto apart = [](Color a, Color b) {
            return std::abs(a.r - b.r) + std::abs(a.g - b.g) + std::abs(a.b - b.b) + std::abs(a.a - b.a);
        };
        target->SetStateColor(apart(next, color) < 0.01f ? color : next);
    }
    Squeeze(seconds);
}

// A spring: it gives way quickly and comes back with a little swing.
void Control::Squeeze(float seconds) {
    const float goal = state_ == State::Pressed ? pressed_scale_ : 1;
    float scale = GetRect()->DrawnScale();
    if (scale == goal && squeeze_speed_ == 0) return;
    constexpr float stiffness = 900, damping = 34, step = 1.0f / 240;
    for (float left = std::min(seconds, 0.1f); left > 0; left -= step) {
        const float time = std::min(left, step);
        squeeze_speed_ += ((goal - scale) * stiffness - squeeze_speed_ * damping) * time;
        scale += squeeze_speed_ * time;
    }
    if (std::abs(scale - goal) < 0.0005f && std::abs(squeeze_speed_) < 0.01f) scale = goal, squeeze_speed_ = 0;
    GetRect()->SetDrawnScale(scale);
}

}  // namespace engine
