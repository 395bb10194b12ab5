#pragma once
// Why nobody who lives with the game meets some things: each has its reason here, or is mended.

#include <string>

namespace trial {

// Empty when it should be met by somebody in so many days.
std::string WhyUnmet(const std::string& what, int days);

}  // namespace trial
