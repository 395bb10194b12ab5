#pragma once
// Walks from screen to screen wherever a tap leads, and then only goes back. That must lead to the town or to the map
// before long. Also reports buttons that buy something or confirm a question and are partly off the screen.

namespace trial {

// Up to twenty walks follow one another, each from where the previous one has ended; then another player begins. Prints
// each fault with the way that led to it, and returns how many there are. `first` is the seed of the first player.
int Walk(int first, int walks, bool tells);

}  // namespace trial
