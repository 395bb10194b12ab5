#pragma once
// People who live with the game: each comes back day after day, for as long as a person of his kind would, looks after
// what he has, and fights. The clock moves on between his visits. Now and then he is killed, offline, or begins anew.

#include <string>

namespace trial {

struct Wishes {
    std::string kept;          // a folder, for whoever wants to play on in their place
    std::string from;          // such a folder: they go on as they were kept there
    int only = 0;              // the first, second ... alone; 0: all
    double most_minutes = 60;  // of an evening
    int luck = 0;              // with another number everything falls out differently
    std::string table;         // a file with a line for each fight for a battle that wasn't won before
    bool tells = false;        // each tap
};

// Prints how each of them fares, week by week, and what none of them has met. False when somebody couldn't go on, or
// when there is something that nobody meets and that has no reason in unmet.cpp.
bool LiveForDays(int days, const Wishes& wishes);

}  // namespace trial
