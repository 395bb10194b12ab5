#pragma once
// Protects the player from taps that weren't meant for a button. While a person plays (see Input::double_tap_time), a
// button refuses a tap unless, when the finger went down, it had been visible here with these words for at least
// - 0.2 seconds: nobody reacts faster to what they see;
// - 0.8 seconds if the finger was already tapping there before the button came. By then the player has had time to
//   stop, so further taps are meant. After a pause of 0.6 seconds, or at another place, 0.2 seconds are enough again.
// A button that may cost something is stricter. If it is new where the player has got used to tapping, it always waits
// for that pause of 0.6 seconds. It also counts a double click as one tap, and ignores the click that only brings the
// player back to the window.
// A button that refuses a tap nods. Drags aren't affected.
// A button without a Deliberate only counts as new if it has appeared where the player last tapped, and isn't the one
// that took that tap.

#include <string>

#include "engine/base/math.h"
#include "engine/core/object.h"

namespace engine {

// Sits on the same object as a button, and tracks since when the player can see it. The template ui/button has it;
// buttons that are meant to be tapped quickly again and again remove it.
class Deliberate final : public Component {
public:
    // What a tap may cost the player: something that they own, or nothing. Enter and Space only press buttons of the
    // second kind: see frame/go_on_key.cpp.
    enum class Guard { Owned, Nothing };
    Guard guards = Guard::Owned;

    double SeenSince() const { return seen_since_; }  // real time since when the button has been here with these words
    // Makes all buttons in `root` that have a Deliberate count as new, because they are about something else now. They
    // count as visible only after another `unseen_for` seconds.
    static void RenewAll(const Object* root, double unseen_for = 0);

    void OnEnable() override;
    void LateUpdate() override;

private:
    bool ReadWords();  // returns whether the words have changed, apart from numbers

    double seen_since_ = 0;
    Vec2 place_;  // where the button was on the screen when it last counted as new
    std::string words_;

    DESCRIBE(Deliberate, base(Component), fields(guards))
};
DESCRIBE_ENUM(Deliberate::Guard, Owned, Nothing)

namespace Input {

// Returns whether the player has just tapped something or pressed a key: whatever opens now is the answer to that.
bool HasPlayerJustActed();
double PressedAt();  // real time of the last press
// Returns whether the player hasn't tapped anywhere for `pause` seconds; always true while double_tap_time is 0. Choices
// that appear unasked should wait for this. Otherwise a player who is still tapping would hit them by accident.
bool HasStoppedTapping(double pause);

// Returns whether the current tap hits a button that was tapped a moment ago. A player who taps twice hasn't changed
// their mind, so code that would undo the first tap ignores the second.
bool IsDoubleTap();

// Returns whether the current press may be the second half of a double click, whatever lies there by now. Such a press
// must not hurry anything that the first half has started.
bool MayEndDoubleClick();

void TrustNextPress();  // the next press comes from a program, and always counts

// ---- For code that handles taps itself ----
bool PressCounts();     // whether the current press may tap something; if not, it can still become a drag
void NoteTapHandled();  // to be called when something reacts to a tap

}  // namespace Input
}  // namespace engine
