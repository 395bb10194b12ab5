#pragma once
// Where the seconds of a turn go, in so many battles of each chapter and of the arena, with all that there is to see.

#include "devtools/bare_battle.h"
#include "devtools/hand.h"

// The function draws the fight against the Keeper of that number.
void TellTurns(int battles, game::Hand hand, bool tells_all, game::BareBattle::Setting (*draw_rival)(int));
