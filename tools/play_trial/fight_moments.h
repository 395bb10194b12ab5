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

bool IsFighting();     // a fight is running, and nobody has won it yet
bool IsPlayersMove();  // the board waits for the player
int CountMoves();      // increases with each block that is picked up, and with each drop

std::vector<const engine::Object*> ColumnsToTap();  // up to two columns that have blocks to take and room for more
// Taps once on each of the ColumnsToTap(), on a teammate's tab, and on the buttons for the special and for blocks in
// hand, each time from the same moment. Returns a line for each tap without effect. Call it when the player can move:
// then all taps must count, perhaps a little later.
std::string TapOnce();

}  // namespace trial
