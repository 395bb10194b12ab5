#pragma once
// A made-up hand that taps on at one place, as people do who know the way, at each button of all screens, of what opens
// over them, of what a battle ends with, and in each moment of a fight. No tap may spend, throw away, begin, move or close
// anything that it can't have seen yet, and none may be refused that is meant: after 0.9 seconds none at all, and after 0.35
// none of a finger that has rested, or comes from elsewhere. Enter and Space never spend anything, nor begin or leave a
// fight, nor does a second tap where something is only about to open.

#include <string>

namespace trial {

struct Tapping {
    std::string only;    // places with this in their name; empty: all
    int seed = 1;        // another one: another team at the door, another wheel
    bool tells = false;  // where it taps
};

// Prints what is wrong, and returns how much that is.
int TapOnEverywhere(const Tapping& tapping);

}  // namespace trial
