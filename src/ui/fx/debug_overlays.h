#pragma once
// Two lines of text over the game for those who make it: how fast it runs (F2), and what its clock says (F3). Both are
// hidden until somebody calls Toggle.

#include "core/base/singleton.h"
#include "engine/ui/text.h"

namespace game {

// White letters along the upper edge of the screen, over everything else.
class OverlayLine {
public:
    void Show(engine::Object* owner, engine::AlignX side, std::string text);
    void Hide();

private:
    engine::Ref<engine::Text> text_;
};

// The time that a frame takes, evened out, and how many there are in a second.
class FPSDisplay final : public MonoSingleton<FPSDisplay> {
public:
    void Toggle() { SetEnabled(!Enabled()); }

    void Awake() override { SetEnabled(false); }
    void Update() override;
    void OnDisable() override { line_.Hide(); }

    DESCRIBE(FPSDisplay, base(engine::Component), method(Toggle))

private:
    float deltaTime = 0;
    OverlayLine line_;
};

// Shows the time of the world, then nothing, then local time, and so on.
class TimeDisplay final : public MonoSingleton<TimeDisplay> {
public:
    bool UTC = true;
    void Toggle();

    void Awake() override { SetEnabled(false); }
    void Update() override;
    void OnDisable() override { line_.Hide(); }

    DESCRIBE(TimeDisplay, base(engine::Component), fields(UTC), method(Toggle))

private:
    OverlayLine line_;
};

}  // namespace game
