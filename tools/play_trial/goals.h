#pragma once
// Lists what can be won, owned and reached in the game, and how much of it the player still lacks.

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
