/*
 * A press starts a timer for a single call of Execute(), which clicks and starts the next timer
 * with a newly calculated interval. Release, exit and disabling break this chain through Clear().
 */
#include "ui/controls/hold_button.h"

#include <algorithm>

namespace game {

REGISTER(HoldButton)

void HoldButton::Awake() {
    Button::Awake();
    IncreaseRate = TargetFireRate > StartingFireRate;
}

void HoldButton::WaitFor(float seconds) {
    TimerManager::ClearTimer(Handle);
    Handle = TimerManager::AddTimer(seconds, 1, this, &HoldButton::Execute);
}

void HoldButton::OnPress(const engine::PointerEventData& event) {
    if (IsInteractable()) {
        Down = true;
        DownTime = TimerManager::GetTime();
        WaitFor(StartingFireRate);
    }
    Button::OnPress(event);
}

void HoldButton::Execute() {
    Click();
    // Checked after the click, because its handlers may have disabled or cleared the button.
    if (!Down || !IsInteractable()) return;
    const float change = RateChangePerSecond * float(TimerManager::GetTime() - DownTime);
    // With the default values, the interval is 0.3 s after one second and stays at 0.1 s from two
    // seconds on. There are two cases because std::clamp needs the lower bound first.
    WaitFor(IncreaseRate ? std::clamp(StartingFireRate + change, StartingFireRate, TargetFireRate)
                         : std::clamp(StartingFireRate - change, TargetFireRate, StartingFireRate));
}

void HoldButton::Clear() {
    Down = false;
    TimerManager::ClearTimer(std::exchange(Handle, {}));
}

void HoldButton::OnRelease(const engine::PointerEventData& event) {
    Clear();
    Button::OnRelease(event);
}

void HoldButton::OnExit(const engine::PointerEventData& event) {
    Clear();
    Button::OnExit(event);
}

void HoldButton::OnDisable() {
    Clear();
    Button::OnDisable();
}

}  // namespace game
