#pragma once
// First tries again, in a hundredth of the time: the battles of the story with the teams that players brought to them
// on the road, without pictures, each as often and against enemies of as many levels as wanted. Says how many are won.

#include <string>

#include "devtools/hand.h"

struct Rematch {
    std::string table;  // as the road has written it
    game::Hand hand = game::Hand::Auto;
    int lowest = 0, highest = 0;  // levels that enemies have more
    std::string result = {};      // a file with a line for each battle and level
    std::string without = {};  // "Special", "Change" (of place), "Leader", "Elements": what doesn't help them this time
    bool has_helper = false;   // one of any species goes with them
};

void PlayAgain(const Rematch& rematch);
