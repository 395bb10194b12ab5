/*
 * Turns pages on a timer, with TimerHandle telling whether a turn is pending. Each turn clears the
 * handle, scrolls and starts a new timer. Drags and disabling drop the timer; the end of a drag or
 * Settle() starts it again, provided that StartCarousel() has run.
 */
#include "ui/scroll/carousel_scroll_rect.h"

namespace game {

REGISTER(CarouselScrollRect)

void CarouselScrollRect::StartCarousel() {
    if (Started) return;
    StartTimer();
    Started = true;
    IsPaused = false;
}

void CarouselScrollRect::StartTimer() {
    // An inactive object gets no timer, but StartCarousel() still sets Started, so that Settle()
    // can start one later.
    if (GetObject()->ActiveInHierarchy())
        TimerHandle = TimerManager::AddTimer(Interval, 1, this, &CarouselScrollRect::HandleInterval);
}

void CarouselScrollRect::DropTimer() {
    if (TimerHandle) TimerManager::ClearTimer(*TimerHandle);
    TimerHandle.reset();
}

void CarouselScrollRect::ResetTimer() {
    if (!Started) return;
    DropTimer();
    StartTimer();
}

// Called when the player turns the page. The new page gets its full time, as after a drag.
void CarouselScrollRect::ScrollBy(int elements) {
    SelfCenteringScrollRect::ScrollBy(elements);
    ResetTimer();
}

void CarouselScrollRect::HandleInterval() {
    if (!TimerHandle || IsPaused) return;
    TimerHandle.reset();
    // After the last page comes the first: with three pages 0, 1, 2, 0.
    const int next = ChildIndex() + 1 < ChildCount() ? ChildIndex() + 1 : 0;
    SetChildIndex(next);
    ScrollToIndex(next);
    // Checked again in case the scroll itself has already led to a new timer; two would turn pages
    // twice.
    if (!TimerHandle) StartTimer();
}

// A carousel that is shown again starts with its first page.
void CarouselScrollRect::Settle() {
    if (!Started || TimerHandle) return;
    Setup();
    StartTimer();
    SetChildIndex(0);
    ScrollToIndex(0);
}

void CarouselScrollRect::OnDisable() {
    SelfCenteringScrollRect::OnDisable();
    DropTimer();
}

bool CarouselScrollRect::InternalOnBeginDrag(const engine::PointerEventData& event) {
    const bool taken = SelfCenteringScrollRect::InternalOnBeginDrag(event);
    DropTimer();
    return taken;
}

bool CarouselScrollRect::InternalOnEndDrag(const engine::PointerEventData& event) {
    const bool taken = SelfCenteringScrollRect::InternalOnEndDrag(event);
    if (Started && !TimerHandle) StartTimer();
    return taken;
}

}  // namespace game
