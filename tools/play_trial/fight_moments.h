#pragma once
// The moments of a fight in which a hand taps on: before, during and after a move, and while something lies over the
// board. Each is reached from the player's first move.

#include <functional>
#include <string>
#include <vector>

#include "engine/core/object.h"

namespace trial {

struct Moment {
    std::string name;
    std::function<void()> reach;
};
const std::vector<Moment>& MomentsOfFight();

bool IsFighting();  // nobody has won yet
bool IsHisMove();   // the board waits for him
int CountMoves();   // grows with each block that he lifts, and with each drop

std::vector<const engine::Object*> ColumnsToTap();  // some, from which blocks can be taken
// It is his move, and whatever he taps counts, if only a little later. One tap on each column, tab and button of the
// board: a line for those that had no effect.
std::string TapOnce();

}  // namespace trial
