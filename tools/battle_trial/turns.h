#pragma once
// Where the seconds of a turn go, in battles of each chapter, with all that there is to see.

#include "devtools/hand.h"

void TellTurns(int battles, game::Hand hand, bool tells_all);
