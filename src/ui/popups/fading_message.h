#pragma once
// A message that fades in, stays for a while and fades out by itself. A new message replaces the one on the screen.

#include "engine/scene/reference.h"
#include "engine/ui/canvas.h"

namespace game {

class FadingMessage {
public:
    virtual ~FadingMessage() = default;
    bool IsShown() const;

    float FadeInTime = 0.1f, FadeOutTime = 0.3f, DisplayTime = 1;  // seconds

    DESCRIBE(FadingMessage, fields(CanvasGroup, FadeInTime, FadeOutTime, DisplayTime))

protected:
    // The fades run in game time or in real time. The time in between is always game time.
    FadingMessage(engine::Component& owner, bool fades_in_real_time)
        : owner_(owner), in_real_time_(fades_in_real_time) {}

    void Appear(float display_time);
    void Vanish(float seconds);  // with less than FadeOutTime, the fade starts partly transparent
    void Hide();                 // without a fade

private:
    engine::Routine FadeIn(float display_time);
    engine::Routine FadeOut();
    float Delta() const;

    engine::Component& owner_;
    bool in_real_time_;
    engine::Ref<engine::CanvasGroup> CanvasGroup;  // its object is active only while a message is shown
    float FadeInRemaining = 0, FadeOutRemaining = 0;
    engine::TaskHandle FadeInHandle, FadeOutHandle;
};

}  // namespace game
