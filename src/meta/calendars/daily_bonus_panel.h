#pragma once
// The daily wheel in the news: a button that opens it, or the time until the next free turn.

#include "engine/ui/text.h"
#include "frame/landing/landing_view_panel.h"
#include "online/clock/timer_manager.h"

namespace game {

class DailyBonusPanel final : public LandingViewPanel {
public:
    void Initialise() override;
    void OnEnterLanding() override;
    void OnExitLanding() override { TimerManager::ClearTimer(clock_); }
    bool IsSelfValid() const override;

    DESCRIBE(DailyBonusPanel, base(LandingViewPanel), fields(TitleText))

private:
    void ShowTime();

    engine::Ref<engine::Text> TitleText;
    TimerManager::TimerHandle clock_;
};

}  // namespace game
