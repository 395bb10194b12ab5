#pragma once
// Sends new players through the story: each fights battle after battle with the creatures and rewards that they have by
// then. Prints how often each battle is won, and how long it takes. Returns false if a player gets stuck.

#include <string>

#include "devtools/hand.h"

struct Road {
    int players = 20;
    // Number of battles to win; from 86 on those of the hard road, from 171 on those of the extreme one.
    int battles = 10;
    game::Hand hand = game::Hand::Auto;
    int at_a_time = 0;       // players at the same time; 0: as many as the machine has cores
    std::string table = {};  // a file with a line for each fight
    std::string keep = {};   // a folder that keeps the players' data, so that their games can be continued in a window
};

bool PlayRoad(const Road& road);
