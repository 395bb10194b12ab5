#pragma once
// Repeats each player's first attempt at each battle of another trial, with the same team, but without pictures, which
// is much faster. The enemies can be made stronger or weaker. Prints how many fights are won.

#include <string>

#include "devtools/hand.h"

// What a rematch can leave out. Change: the player switching to a more suitable creature.
DESCRIBED_ENUM(LeftOut, Nothing, Special, Change, Leader, Elements)

struct Rematch {
    std::string table;  // written by PlayRoad(), or by play_trial --days
    game::Hand hand = game::Hand::Auto;
    int lowest = 0, highest = 0;   // range of steps by which the enemies are stronger
    bool steps_are_levels = true;  // otherwise a step is a twentieth of their strength
    // A file that gets a line for each battle and step: road, battle, step, fights won, fights, total moves, the
    // strength that the battle's page shows, the average strength of the teams, and the victories in which the player
    // was in danger (FightWatch::Tally::dangers). If empty, stdout gets the lines.
    std::string result = {};
    // LeftOut::Special, LeftOut::Change and changes_places have no effect on Hand::Auto.
    LeftOut without = LeftOut::Nothing;
    bool changes_places = false;  // switches to the most suitable creature, as a thinking hand does
    bool has_helper = false;      // adds a helper to all fights, each time of another species
};

void PlayAgain(const Rematch& rematch);
