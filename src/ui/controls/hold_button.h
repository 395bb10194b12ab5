#pragma once
// A button for changing amounts: while it is held, it clicks again and again, faster and faster.

#include "engine/ui/button.h"
#include "online/clock/timer_manager.h"

namespace game {

class HoldButton final : public engine::Button {
public:
    // In seconds: the delay before the first repeated click, the final interval between clicks, and how much the
    // interval changes per second.
    float StartingFireRate = 0.5f, TargetFireRate = 0.1f, RateChangePerSecond = 0.2f;

    void Execute();
    void Clear();  // stops the repetition until the next press

    void Awake() override;
    void OnPress(const engine::PointerEventData& event) override;
    void OnRelease(const engine::PointerEventData& event) override;
    void OnExit(const engine::PointerEventData& event) override;
    void OnDisable() override;

    DESCRIBE(HoldButton, base(Button), fields(StartingFireRate, TargetFireRate, RateChangePerSecond))

private:
    void WaitFor(float seconds);

    TimerManager::TimerHandle Handle;
    bool Down = false, IncreaseRate = false;
    double DownTime = 0;
};

}  // namespace game
