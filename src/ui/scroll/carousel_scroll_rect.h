#pragma once
// Pages that turn by themselves, again and again. They pause while the player drags them.

#include "online/clock/timer_manager.h"
#include "ui/scroll/self_centering_scroll_rect.h"

namespace game {

class CarouselScrollRect final : public SelfCenteringScrollRect {
public:
    double Interval = 1;    // seconds for each page
    bool IsPaused = false;  // if a page's time runs out during a pause, the page stays until ResetTimer() or a drag

    void StartCarousel();
    void PauseTimer() { IsPaused = true; }
    void ResumeTimer() { IsPaused = false; }
    void ResetTimer();
    void ScrollBy(int elements) override;

    void OnDisable() override;

    DESCRIBE(CarouselScrollRect, base(SelfCenteringScrollRect), fields(Interval))

private:
    bool InternalOnBeginDrag(const engine::PointerEventData& event) override;
    bool InternalOnEndDrag(const engine::PointerEventData& event) override;
    void Settle() override;
    void StartTimer();
    void DropTimer();
    void HandleInterval();

    // If the timer fires during a pause, its handle stays set until DropTimer().
    std::optional<TimerManager::TimerHandle> TimerHandle;
    bool Started = false;
};

}  // namespace game
