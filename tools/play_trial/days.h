#pragma once
// Simulated players who come back day after day: each plays for as long as that kind of player would, looks after what
// they have, and fights. The clock moves on between their visits. Now and then the game is killed, goes offline, or
// reloads.

#include <string>

namespace trial {

struct Wishes {
    std::string kept;          // a folder that keeps the players' data, so that their games can be continued
    std::string from;          // a folder that was `kept` by an earlier run: the players continue its games
    int only = 0;              // number of the only player who takes part, from 1; 0: all players
    double most_minutes = 60;  // per evening; but the first one lasts at least 25
    int luck = 0;              // another number changes everything that happens by chance
    std::string table;         // a file that gets a line for each attempt at a battle that wasn't won before
    bool tells = false;        // prints most of what the players do
};

// Prints how each player gets on, week by week, and what no player has met although unmet.cpp has no reason for it.
// Returns false if a player had trouble, or if there is such a thing although all players took part.
bool LiveForDays(int days, const Wishes& wishes);

}  // namespace trial
