#pragma once
// Compares what the screens say before and after a restart of the game. If a text differs, something was kept in memory
// for too long, or was never stored.

#include <functional>
#include <map>
#include <string>

#include "content/types/state_type.h"

namespace trial {

using Words = std::map<std::string, std::string>;  // by the path of each text

// Reads a few screens, as far as the story has opened them. On these, the player can't choose anything that the game
// may forget, such as a filter. `go` opens a screen.
Words ReadScreens(const std::function<void(game::State::Type screen)>& go);

bool AreSame(const Words& before, const Words& after);  // prints the differences

}  // namespace trial
