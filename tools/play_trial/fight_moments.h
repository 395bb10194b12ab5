#pragma once
// The moments of a fight in which the trial taps repeatedly: before, during and after a move, and while something
// covers the board. Each is reached from the player's first move.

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
bool IsHisMove();   // the board waits for the player
int CountMoves();   // increases with each block that is picked up, and with each drop

std::vector<const engine::Object*> ColumnsToTap();  // up to two, from which blocks can be taken
// Call it when the player can move: then each tap must count, perhaps a little later. Taps once on each column, tab and
// button of the board, and returns a line for each that had no effect.
std::string TapOnce();

}  // namespace trial
