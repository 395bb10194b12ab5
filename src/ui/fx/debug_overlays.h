#pragma once
// Two lines of text over the game for developers: its frame rate (F2), and the time of its clock (F3). Both are hidden
// until Toggle() is called.

#include "core/base/singleton.h"
#include "engine/ui/text.h"

namespace game {

// A line of text at the top of the screen, in front of the game.
class OverlayLine {
public:
    void Show(engine::Object* owner, engine::AlignX side, std::string text);
    void Hide();

private:
    engine::Ref<engine::Text> text_;
};

// Shows the duration of a frame, smoothed, and the number of frames per second.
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

// The first Toggle() shows UTC. The next ones switch to hidden, local time, UTC, hidden, and so on.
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
