#pragma once
// New players on the road of the story: each fights battle after battle with the creatures and rewards that he has by
// then. Says how often each battle is won, and how long it takes. False when somebody gets stuck.

#include <string>

#include "devtools/hand.h"

struct Road {
    int players = 20;
    int battles = 10;  // to be won; from 86 on those of the hard road, from 171 on those of the extreme one
    game::Hand hand = game::Hand::Auto;
    int at_a_time = 0;       // players; else as many as the machine has cores
    std::string table = {};  // a file with a line for each fight
    std::string keep = {};   // a folder where the data of each stays, to go on from there in a window
};

bool PlayRoad(const Road& road);
