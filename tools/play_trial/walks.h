#pragma once
// Somebody who wanders from screen to screen wherever a tap leads him, and then only goes back. That must bring him
// home, into the town or to the map, before he loses patience.

namespace trial {

// Each of these walks begins where the last one has ended. Prints what went wrong on which way, and returns how much.
int Walk(int first, int walks, bool tells);

}  // namespace trial
