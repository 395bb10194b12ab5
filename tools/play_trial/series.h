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

// What Enter and Space cost him who goes on pressing them here: a line for each fault.
std::string PressKeys();

std::set<std::string> OpenSheets();  // pop-ups, by name

}  // namespace trial
