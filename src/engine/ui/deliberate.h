#pragma once
// One finger, one will. A button takes only taps that can have been meant for it. In the window (see
// Input::double_tap_time) it must have been there when the finger goes down, to be seen and saying the same, for
// - 0.2 seconds: nobody answers sooner to what he sees;
// - 0.8 seconds where the finger was tapping already before the button came: by then it has had time to stop, and
//   whoever taps on means it. After a rest of 0.6 seconds, or elsewhere, it begins anew.
// What may cost something also waits for that rest when the finger has got into the habit of tapping there, takes a
// double click for one tap, and doesn't hear the one that only brings the player back to the window.
// Whoever refuses a tap nods. A finger that drags doesn't tap: it may always do so.

#include <string>

#include "engine/base/math.h"
#include "engine/core/object.h"

namespace engine {

// Beside a button that knows since when it can be seen: all that have words on them bring it. One where tapping on and
// on is meant takes it away.
class Deliberate final : public Component {
public:
    // What a tap may take from the player. Where that is nothing, keys press it, too: see frame/go_on_key.cpp.
    enum class Guard { Owned, Nothing };
    Guard guards = Guard::Owned;

    double SeenSince() const { return seen_since_; }  // in this place, with these words, whatever their numbers
    // What lies in it is about something else now, and can't be seen for so many seconds.
    static void RenewAll(const Object* root, double unseen_for = 0);

    void OnEnable() override;
    void LateUpdate() override;

private:
    bool ReadWords();  // whether they mean something else now

    double seen_since_ = 0;
    Vec2 place_;  // on the screen
    std::string words_;

    DESCRIBE(Deliberate, base(Component), fields(guards))
};
DESCRIBE_ENUM(Deliberate::Guard, Owned, Nothing)

namespace Input {

bool IsAskedFor();   // the player has just tapped something that answers, or pressed a key
double PressedAt();  // when the finger last went down
bool HasRested();  // no finger has tapped for a while, wherever. What opens by itself and costs something waits for it

// A button has been tapped that was tapped a moment ago: whoever taps on hasn't changed his mind. What would take back
// what the first tap did asks for it.
bool IsDoubleTap();

// The present press may be the other half of a double click, whoever lies there by now. It hurries nothing that the
// first half has begun.
bool MayEndDoubleClick();

void Mean();  // the next press is a program's, which has seen what it presses

// ---- For those who bring taps to their takers ----
bool PressCounts();  // the present one; else it may still become a drag
void Answered();     // somebody has taken a tap

}  // namespace Input
}  // namespace engine
