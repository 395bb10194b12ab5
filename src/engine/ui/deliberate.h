#pragma once
// One finger, one will. Fingers go on tapping where one tap was enough, while what lies there changes. In the window
// (see Input::double_tap_time) the rule in input.cpp decides for whom a tap is:
// - Taps at one place, each soon after the last, are a series, and belong to the button on which they began.
// - Another button that is `Deliberate` isn't reached by them, nor the same one when it says something else by now. One
//   that takes nothing from the player gives in after a while. The others are reached once they can have been seen.
// - A tap from elsewhere counts at once, and so does one on a small button close by that was there already. But what
//   costs something must have been seen there: one that has just come, or slid under the finger, doesn't take it yet.
// - What opens without having been asked for takes no tap until it can have been seen, and for some seconds it sells
//   nothing to a finger that is still tapping about.
// - Whoever refuses a tap nods. A finger that drags doesn't tap: it may always do so.

#include "engine/base/math.h"
#include "engine/core/object.h"

namespace engine {

// Beside a button that spends something, throws it away, begins something, or leaves what may not have been seen. All
// that have words on them bring it; one where tapping on and on is meant takes it away.
class Deliberate final : public Component {
public:
    // What would be lost. Keys press only what takes nothing from the player: see frame/go_on_key.cpp.
    enum class Guard { Owned, Unseen, Nothing };
    Guard guards = Guard::Owned;

    // False while no eye has had time to find it where it lies. Where nothing is owned that doesn't matter.
    bool CanBeMeant() const;
    void Renew();  // it has just come, or is about something else now

    void OnEnable() override { Renew(); }
    void LateUpdate() override;

private:
    Vec2 place_;  // on the screen, and since when it is to be seen there
    double seen_since_ = 0;

    DESCRIBE(Deliberate, base(Component), fields(guards))
};
DESCRIBE_ENUM(Deliberate::Guard, Owned, Unseen, Nothing)

namespace Input {

bool IsAskedFor();  // the player has just tapped something that answers, or pressed a key
bool IsSurprise();  // Opened(false) was called in this frame: what is about to open does so by itself
// Something has opened over the screen, or says something else now: series don't know it yet. A pop-up calls it by
// itself.
void Opened(bool asked_for = IsAskedFor());

// A button has been tapped that was tapped a moment ago: whoever taps on hasn't changed his mind. What would take back
// what the first tap did asks for it.
bool IsDoubleTap();

void Mean();  // the next press is a program's, which has seen what it presses

// ---- For those who bring taps to their takers ----
bool PressCounts();  // the present one; else it may still become a drag
void Answered();     // somebody has taken a tap

}  // namespace Input
}  // namespace engine
