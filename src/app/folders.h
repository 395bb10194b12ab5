#pragma once

#include <string>

#include "app/options.h"

namespace app {

// Opens the game's own files and the player's data. Returns why the game can't start, and what the player can do about
// that; empty if all folders are open.
std::string OpenFolders(const Options& options);

}  // namespace app
