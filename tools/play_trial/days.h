#pragma once
// People who live with the game: each comes back day after day, for as long as a person of his kind would, looks after
// what he has, and fights. The clock moves on between his visits. Now and then he is killed, offline, or begins anew.

#include <string>

namespace trial {

// Prints how each of them fares, week by week, and what none of them has met. False when somebody couldn't go on.
// Whoever is kept in a folder can be played on in a window; `only` lets the first, second ... live alone.
bool LiveForDays(int days, const std::string& kept = "", int only = 0, bool tells = false);

}  // namespace trial
