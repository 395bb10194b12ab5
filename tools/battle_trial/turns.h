#pragma once
// Prints how long turns take, in this many battles of each chapter and of the arena, with all pictures and animations.

#include "devtools/bare_battle.h"
#include "devtools/hand.h"

// `draw_rival` returns a fight against the invented player of that number.
void TellTurns(int battles, game::Hand hand, bool tells_all, game::BareBattle::Setting (*draw_rival)(int));
