#pragma once
// Prints how long turns take, in this many battles of each chapter and of the arena. For realistic times, load the
// content with StandaloneBattle::Look::Full.

#include "devtools/hand.h"
#include "devtools/standalone_battle.h"

// `tells_all`: also prints what happens in each turn. `draw_rival` returns a fight against the invented player with the
// given number.
void TellTurns(int battles, game::Hand hand, bool tells_all, game::StandaloneBattle::Setting (*draw_rival)(int));
