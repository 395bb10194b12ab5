#pragma once
// The reasons why none of the players in days.h meets some things, such as a message or a screen. If anything else is
// never met, something must be fixed: the game, the players, or this list.

#include <string>

namespace trial {

// Returns the reason; empty if at least one player should meet it within this many days.
std::string WhyUnmet(const std::string& what, int days);

}  // namespace trial
