#pragma once
// Sends new players through the story: each fights battle after battle with the creatures and rewards that they have by
// then. Prints how often each battle is won, and how long it takes. Returns false if a player gets stuck.

#include <string>

#include "devtools/hand.h"

struct Road {
    int players = 20;
    // Number of battles to win: 85 on the normal road, then 85 on the hard one, then those of the extreme one.
    int battles = 10;
    game::Hand hand = game::Hand::Auto;
    int at_a_time = 0;       // players at the same time; 0: as many as the machine has cores
    std::string table = {};  // a file that gets a line for each fight for a battle that wasn't won before
    // A folder that keeps the data of the last player with each companion, so that their games can be continued in a
    // window.
    std::string keep = {};
};

bool PlayRoad(const Road& road);
