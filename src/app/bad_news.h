#pragma once
// Tells the player that the game can't start, or that it has crashed. The game's text files may not be loaded by then,
// so the translations of these messages are part of the program.

#include "app/options.h"

namespace app {

// Says why the game can't start, also in a dialog if there is no terminal. Returns the exit code.
int Refuse(const Options& options, const std::string& reason);
inline constexpr const char* kHowToRestore = ". Building or installing the game again restores its files";

// If the game crashes from now on, tells the player what to do. The shell only says "Segmentation fault".
void AnnounceCrashes();

}  // namespace app
