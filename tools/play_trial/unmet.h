#pragma once
// The reasons why none of the players in days.h meets some things. What has no reason here must be fixed.

#include <string>

namespace trial {

// Returns the reason; empty if at least one player should meet it within this many days.
std::string WhyUnmet(const std::string& what, int days);

}  // namespace trial
