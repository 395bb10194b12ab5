#pragma once
// New players on the road of the story: each fights battle after battle with the creatures and rewards that he has by
// then. Says how often each battle is won, and how long it takes. False when somebody gets stuck.

struct Road {
    int players = 20;
    int battles = 10;        // to be won
    bool is_clumsy = false;  // they play the board badly
};

bool PlayRoad(const Road& road);
