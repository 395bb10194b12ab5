#pragma once
// Repeats the first attempts of players in other trials, with the same teams, but without pictures and in a hundredth
// of the time. The enemies can be made stronger or weaker. Prints how many fights are won.

#include <string>

#include "devtools/hand.h"

struct Rematch {
    std::string table;  // written by PlayRoad(), or by play_trial --days
    game::Hand hand = game::Hand::Auto;
    int lowest = 0, highest = 0;   // range of steps by which the enemies are stronger
    bool steps_are_levels = true;  // otherwise a step is a twentieth of their strength
    // A file that gets a line for each battle and step: road, battle, step, fights won, fights, total moves, the
    // strength that the battle's page shows, and the average strength of the teams. If empty, stdout gets the lines.
    std::string result = {};
    // "Special", "Change" (switching), "Leader" or "Elements": what the teams have to do without.
    std::string without = {};
    bool changes_places = false;  // switches to the most suitable creature, as a thinking hand does
    bool has_helper = false;      // adds a helper, of another species in each fight
};

void PlayAgain(const Rematch& rematch);
