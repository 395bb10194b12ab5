#pragma once
// Players who live with the game: each comes back day after day, plays for as long as that kind of player would, looks
// after what they have, and fights. The clock moves on between their visits. Now and then the game is killed, goes
// offline, or reloads.

#include <string>

namespace trial {

struct Wishes {
    std::string kept;          // a folder that keeps the players' data, so that their games can be continued
    std::string from;          // such a folder, whose games they continue
    int only = 0;              // only the first, second ... of them; 0: all
    double most_minutes = 60;  // per evening; but the first one lasts at least 25
    int luck = 0;              // another number changes everything that happens by chance
    std::string table;         // a file that gets a line for each fight for a battle that wasn't won before
    bool tells = false;        // prints most of what they do
};

// Prints how each player gets on, week by week, and what none of them has met although unmet.cpp has no reason for it.
// Returns false if a player had trouble or, unless only one plays, if there is anything of the latter kind.
bool LiveForDays(int days, const Wishes& wishes);

}  // namespace trial
