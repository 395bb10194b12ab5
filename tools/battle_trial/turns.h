#pragma once
// Prints how long turns take, in this many battles of each chapter and of the arena, with all pictures and animations.

#include "devtools/hand.h"
#include "devtools/standalone_battle.h"

// `draw_rival` returns a fight against the invented player of that number.
void TellTurns(int battles, game::Hand hand, bool tells_all, game::StandaloneBattle::Setting (*draw_rival)(int));
