#pragma once
// Loads every file of the package, as the game would, and tells everything that is wrong with them: a line for each
// fault. Components that this program doesn't link are unknown to it, so the game's own program is the one to ask.

#include <string>
#include <vector>

namespace engine {

std::vector<std::string> CheckAssets();

}  // namespace engine
