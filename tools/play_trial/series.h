#pragma once
// Taps repeatedly at one place, whatever is there by then.

#include <set>
#include <string>

#include "engine/base/math.h"

namespace trial {

struct Series {
    engine::Vec2 place;
    double pace, lasts;  // seconds: between two taps, and from the first to the last
};

// Returns a line for each fault: a tap that did harm, or one that had no effect although the player could have seen the
// button for some time.
std::string TapOn(const Series& series, bool tells);

// Players who know the way tap on an opener, a button that brings up others, and then at once where one of these will
// appear. FindWhatOpens() returns a line for each of these buttons: its place, whether it may cost something, its path,
// and after a tab its name. It returns nothing if the opener itself costs something or starts a fight. TapAhead()
// returns the harm that the second tap does if it comes after `pace` seconds, before the button can be seen.
// TapOnceSeen() reports a button that ignores a tap although the player can have seen it.
std::string FindWhatOpens(engine::Vec2 opener);
std::string TapAhead(engine::Vec2 opener, engine::Vec2 next, double pace);
std::string TapOnceSeen(engine::Vec2 opener, engine::Vec2 next, const std::string& button);
std::string TapOnceSeen(engine::Vec2 place);  // on what has opened by itself

// Presses Enter and Space repeatedly. Returns a line for each fault, such as something that this costs.
std::string PressKeys();

std::set<std::string> OpenSheets();  // names of the open pop-ups

}  // namespace trial
