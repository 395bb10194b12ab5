#pragma once
// First tries again, in a hundredth of the time: the battles of the story with the teams that players brought to them
// on the road, without pictures, each against enemies as strong as wanted. Says how many are won.

#include <string>

#include "devtools/hand.h"

struct Rematch {
    std::string table;  // as the road has written it
    game::Hand hand = game::Hand::Auto;
    int lowest = 0, highest = 0;   // so many steps stronger are the enemies
    bool steps_are_levels = true;  // otherwise each is a twentieth of their strength
    // A line for each battle and step: the road, the battle, the step, how many are won of how many, all their moves,
    // what the page says of the enemies, and how strong the teams are on average.
    std::string result = {};
    std::string without = {};  // "Special", "Change" (of place), "Leader", "Elements": what doesn't help them this time
    bool changes_places = false;  // as a thinking hand does, whoever it is
    bool has_helper = false;      // one of any species goes with them
};

void PlayAgain(const Rematch& rematch);
