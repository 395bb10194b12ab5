#pragma once
// A finger that taps on and on at one place, whatever lies there by then.

#include <set>
#include <string>

#include "engine/base/math.h"

namespace trial {

struct Series {
    engine::Vec2 place;
    double pace, lasts;  // seconds: between two taps, and from the first to the last
};

// Which of its taps did harm, and which did nothing although the button had long been there: a line for each fault.
std::string TapOn(const Series& series, bool tells);

// Somebody who knows the way taps where something opens, and then where its button will be. First: which buttons there
// are, a line for each: its place, whether it may cost something, its path, and after a tab its name; none if the opener
// itself costs or begins something. Then: what it has cost him to tap there at once, so many seconds later; and whether
// the button hears him as soon as he can have seen it.
std::string FindWhatOpens(engine::Vec2 opener);
std::string TapAhead(engine::Vec2 opener, engine::Vec2 next, double pace);
std::string TapOnceSeen(engine::Vec2 opener, engine::Vec2 next, const std::string& button);
std::string TapOnceSeen(engine::Vec2 place);  // on what has opened by itself

// What Enter and Space cost him who goes on pressing them here: a line for each fault.
std::string PressKeys();

std::set<std::string> OpenSheets();  // pop-ups, by name

}  // namespace trial
