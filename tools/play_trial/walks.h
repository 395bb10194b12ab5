#pragma once
// Walks from screen to screen wherever a tap leads, and then only goes back. That must lead to the town or to the map
// within a few steps.

namespace trial {

// Each of these walks begins where the previous one has ended. Prints each fault with the way that led to it, and
// returns how many there are.
int Walk(int first, int walks, bool tells);

}  // namespace trial
