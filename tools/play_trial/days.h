#pragma once
// Players who live with the game: each comes back day after day, for as long as that kind of player would, looks after
// what they have, and fights. The clock moves on between their visits. Now and then the game is killed, goes offline,
// or reloads.

#include <string>

namespace trial {

struct Wishes {
    std::string kept;          // a folder that keeps the players' data, so that their games can be continued
    std::string from;          // such a folder, whose games they continue
    int only = 0;              // only the first, second ... of them; 0: all
    double most_minutes = 60;  // per evening
    int luck = 0;              // another number changes everything that happens by chance
    std::string table;         // a file with a line for each fight for a battle that wasn't won before
    bool tells = false;        // prints each tap
};

// Prints how each player gets on, week by week, and what none of them has met. Returns false if a player had trouble,
// or if nobody has met something for which unmet.cpp has no reason.
bool LiveForDays(int days, const Wishes& wishes);

}  // namespace trial
