#pragma once
// A body in a few words, for creatures that nobody has painted yet:
//
//   "fur #c88a4a, belly #fff0d8, ears round, tail bushy, horns"
//
//   fur, skin, scales or feathers COLOUR     all of it
//   belly, socks, spots, eyes COLOUR         its front, hands and feet, its back, the iris
//   ears pointed, round, long, floppy        else it has none
//   tail bushy, long, short                  else it has none
//   nose dog, beak, snout                    else a small one
//   horns, wings, spikes, whiskers           each may have a colour, too
//   glow COLOUR                              the light behind it when it has risen

#include <string_view>

#include "bodies/body.h"

namespace bodies {

// Null when the text says something else; `fault` gets the word.
Recipe PlainBody(std::string_view text, std::string* fault = nullptr);

}  // namespace bodies
