/*
 * Derives a control's state from its flags in each update, and shows it by tint, sprite, caption
 * colour and a springy press. Pointer events set the flags; Update() compares FindState() with
 * state_, calls Enter() on a change, then fades the target's colour and lets GiveWay() move the
 * press. Enabling shows the state without a fade, and disabling drops press and hover.
 */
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
    // A finger that slides off while held shows Normal, and Pressed again when it slides back.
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
    ShowCaption();
    ShowState(state);
}

void Control::ShowCaption() {
    if (caption_) caption_->SetColor(CaptionColor());
}

void Control::OnEnable() {
    UiComponent::OnEnable();
    Enter(FindState());
    if (Graphic* target = Target()) target->SetStateColor(StateColor());
}

void Control::OnDisable() {
    UiComponent::OnDisable();
    pressed_ = hovered_ = false;
    press_speed_ = shown_pressed_ = 0;
    ShowPress(0);
}

void Control::Update() {
    const State state = FindState();
    if (state != state_) Enter(state);
    // In real time, because buttons also react while the game is paused.
    const float seconds = Clock::RealDelta();
    const Color color = StateColor();
    Graphic* target = Target();
    if (target && target->StateColor() != color) {
        // Makes the fade independent of the frame rate: with a fade of 0.1 s, a frame of 1/60 s
        // covers about 49% of what is left. A fade no longer than the frame jumps, which also
        // avoids dividing by 0.
        const float way = fade_time_ > seconds ? 1 - std::exp(-4 * seconds / fade_time_) : 1;
        const Color next = Lerp(target->StateColor(), color, way);
        const auto apart = [](Color a, Color b) {
            return std::abs(a.r - b.r) + std::abs(a.g - b.g) + std::abs(a.b - b.b) + std::abs(a.a - b.a);
        };
        // The fade only approaches its goal, so the last bit is skipped.
        target->SetStateColor(apart(next, color) < 0.01f ? color : next);
    }
    GiveWay(seconds);
}

// Moves the control like a spring: it goes in quickly, and comes back with a little swing.
void Control::GiveWay(float seconds) {
    const float goal = IsInteractable() && (state_ == State::Pressed || shown_pressed_ > 0) ? 1 : 0;
    shown_pressed_ = std::max(shown_pressed_ - seconds, 0.0f);
    if (press_ == goal && press_speed_ == 0) return;
    constexpr float stiffness = 900, damping = 34, step = 1.0f / 240;
    float press = press_;
    // Short steps keep this stiff spring stable in a long frame, of which at most 0.1 s is
    // simulated.
    for (float left = std::min(seconds, 0.1f); left > 0; left -= step) {
        const float time = std::min(left, step);
        press_speed_ += ((goal - press) * stiffness - press_speed_ * damping) * time;
        press += press_speed_ * time;
    }
    if (std::abs(press - goal) < 0.008f && std::abs(press_speed_) < 0.16f) press = goal, press_speed_ = 0;
    ShowPress(press);
}

void Control::ShowPress(float press) {
    press_ = press;
    GetRect()->SetDrawnScale(Lerp(1.0f, pressed_scale_, press));
    // Swinging back takes press below 0: the scale may overshoot, but the depth stays at 0.
    GetRect()->SetDrawnDepth(std::max(press, 0.0f) * pressed_depth_);
}

}  // namespace engine
