#pragma once

#include "navigation/state_info.h"

namespace game {

// Returns descriptions of states that would wait forever for another one to be loaded. Empty if there are none.
std::vector<std::string> FindDeadlocks(const StateTable& table);

}  // namespace game
