#pragma once
// What a message does that comes by itself and goes by itself: it fades in, stays for a while, and fades out. A new one
// takes the place of the one that is on the screen.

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
    // The fades keep to the game's clock, or to the real one; the time in between is always game time.
    FadingMessage(engine::Component& owner, bool fades_in_real_time)
        : owner_(owner), in_real_time_(fades_in_real_time) {}

    void Appear(float display_time);
    void Vanish(float seconds);  // a part of the usual time: it begins less solid
    void Hide();                 // at once

private:
    engine::Routine FadeIn(float display_time);
    engine::Routine FadeOut();
    float Delta() const;

    engine::Component& owner_;
    bool in_real_time_;
    engine::Ref<engine::CanvasGroup> CanvasGroup;  // its object shows only while there is a message
    float FadeInRemaining = 0, FadeOutRemaining = 0;
    engine::TaskHandle FadeInHandle, FadeOutHandle;
};

}  // namespace game
