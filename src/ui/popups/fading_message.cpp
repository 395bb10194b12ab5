/*
 * Shows a message with two routines on the owner that take turns: Appear() starts FadeIn(), which
 * waits out the display time and calls Vanish(), whose FadeOut() deactivates the object. Each
 * start stops both handles first, so that two fades don't set the alpha at once.
 */
#include "ui/popups/fading_message.h"

namespace game {

float FadingMessage::Delta() const {
    return in_real_time_ ? engine::Clock::RealDelta() : engine::Clock::Delta();
}

bool FadingMessage::IsShown() const {
    return CanvasGroup && CanvasGroup->GetObject()->ActiveSelf();
}

void FadingMessage::Appear(float display_time) {
    if (!CanvasGroup) return;
    FadeInHandle.Stop();
    FadeOutHandle.Stop();
    CanvasGroup->GetObject()->SetActive(true);
    CanvasGroup->SetAlpha(0);
    FadeInRemaining = FadeInTime;
    FadeInHandle = owner_.Start(FadeIn(display_time));
}

engine::Routine FadingMessage::FadeIn(float display_time) {
    co_await engine::NextFrame();
    for (; FadeInRemaining > 0; co_await engine::NextFrame()) {
        CanvasGroup->SetAlpha((FadeInTime - FadeInRemaining) / FadeInTime);
        FadeInRemaining -= Delta();
    }
    CanvasGroup->SetAlpha(1);
    co_await engine::Seconds(display_time);
    // Vanish() stops FadeInHandle, which is this very routine, so nothing may follow here.
    Vanish(FadeOutTime);
}

void FadingMessage::Vanish(float seconds) {
    if (!IsShown()) return;
    FadeInHandle.Stop();
    FadeOutHandle.Stop();
    FadeOutRemaining = seconds;
    FadeOutHandle = owner_.Start(FadeOut());
}

engine::Routine FadingMessage::FadeOut() {
    for (; FadeOutRemaining > 0; co_await engine::NextFrame()) {
        // Divides by the full FadeOutTime: with 0.3, Vanish(0.15) starts at an alpha of 0.5.
        CanvasGroup->SetAlpha(FadeOutRemaining / FadeOutTime);
        FadeOutRemaining -= Delta();
    }
    CanvasGroup->GetObject()->SetActive(false);
}

void FadingMessage::Hide() {
    FadeInHandle.Stop();
    FadeOutHandle.Stop();
    if (CanvasGroup) CanvasGroup->GetObject()->SetActive(false);
}

}  // namespace game
