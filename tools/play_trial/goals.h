#pragma once
// What there is to win, to own and to reach in the game, and how much of it is left for the player.

#include <string>
#include <vector>

namespace trial {

inline constexpr int kStoryBattles = 85;  // on each of the three roads

struct Goal {
    std::string what;  // "battles"
    int left = 0;
};

std::vector<Goal> FindGoals();

}  // namespace trial
