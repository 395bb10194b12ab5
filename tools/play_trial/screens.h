#pragma once
// What the screens say. The next start of the game must not change a word of it: what differs was remembered too long,
// or not at all.

#include <functional>
#include <map>
#include <string>

#include "content/types/state_type.h"

namespace trial {

using Words = std::map<std::string, std::string>;  // by the place of each

// Goes to each screen on which the player has nothing to choose that the game may forget, such as a filter.
Words ReadScreens(const std::function<void(game::State::Type screen)>& go);

bool AreSame(const Words& before, const Words& after);  // says what differs

}  // namespace trial
