#pragma once
// A made-up hand that taps on at one place, as people do who know the way, at each button of all screens, of what opens
// over them, of what a battle ends with, and in each moment of a fight. No tap may spend, throw away, begin, move or close
// anything that only lies there since the hand began, and none may be lost on a button that has long been there. Enter and
// Space never spend anything, nor begin or leave a fight, nor does a second tap where something is only about to open.

#include <string>

namespace trial {

struct Tapping {
    std::string only;    // places with this in their name; empty: all
    bool tells = false;  // where it taps
};

// Prints what is wrong, and returns how much that is.
int TapOnEverywhere(const Tapping& tapping);

}  // namespace trial
