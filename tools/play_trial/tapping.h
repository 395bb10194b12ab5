#pragma once
// Taps repeatedly at one place, as players do who know the way: on the buttons of most screens, of what opens over them
// and of a battle's results, and in the moments of a fight that fight_moments.h lists. It reports as faults that
// - a tap spends, throws away, starts, moves or closes something that the player can't have seen yet;
// - Enter or Space spends something, or starts or leaves a fight;
// - a button ignores a tap although the player can have seen it for 0.9 seconds, or for 0.35 seconds if the finger has
//   paused or comes from elsewhere. But a button that may cost something, and appears under a finger that keeps
//   tapping, may wait for such a pause.

#include <string>

namespace trial {

struct Tapping {
    std::string only;    // places with this in their name; empty: all
    int seed = 1;        // another number changes what happens by chance, such as the wheel
    bool tells = false;  // prints each series of taps
};

// Prints all faults, and returns how many there are.
int TapOnEverywhere(const Tapping& tapping);

}  // namespace trial
