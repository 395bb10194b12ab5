#pragma once
// A button that goes on clicking while it is held, faster and faster: for amounts.

#include "engine/ui/button.h"
#include "online/clock/timer_manager.h"

namespace game {

class HoldButton final : public engine::Button {
public:
    // Seconds: until the first repetition, between two at last, and how much closer they come each second.
    float StartingFireRate = 0.5f, TargetFireRate = 0.1f, RateChangePerSecond = 0.2f;

    void Execute();
    void Clear();  // the finger counts as lifted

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
