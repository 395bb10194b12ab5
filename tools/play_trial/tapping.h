#pragma once
// Taps repeatedly at one place, as players do who know the way: at each button of all screens, of what opens over them
// and of the results of a battle, and in each moment of a fight. No tap may spend, throw away, start, move or close
// anything that the player can't have seen yet. And no tap may be ignored that is meant: after 0.9 seconds none at all,
// after 0.35 seconds none of a finger that has paused, or comes from elsewhere. Enter and Space must never spend
// anything, nor start or leave a fight; nor must a second tap where something is only about to open.

#include <string>

namespace trial {

struct Tapping {
    std::string only;    // places with this in their name; empty: all
    int seed = 1;        // another number changes what happens by chance, such as the wheel
    bool tells = false;  // prints each tap
};

// Prints all faults, and returns how many there are.
int TapOnEverywhere(const Tapping& tapping);

}  // namespace trial
