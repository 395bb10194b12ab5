#pragma once

#include <string>

#include "engine/core/task.h"

namespace game {

// What lies at the address, fetched again and again until it is there. The path names it for people. When it can't be
// had, the player is told that the game can't go on, and this never ends.
engine::Async<std::string> Download(std::string address, std::string path);

// The pause after a failed attempt, by its number from 1: half a second, a second, two ...
engine::Seconds PauseAfter(int attempt);

}  // namespace game
