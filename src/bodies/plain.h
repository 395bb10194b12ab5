#pragma once
// Builds a body from a few words, for creatures that aren't painted yet:
//
//   "fur #c88a4a, belly #fff0d8, ears round, tail bushy, horns"
//
//   fur, skin, scales or feathers COLOUR     the whole body
//   belly, socks, spots, eyes COLOUR         front; hands, feet, tip of a longer tail; dots on back and head; iris
//   ears pointed, round, long, floppy        no ears by default
//   tail bushy, long, short                  no tail by default
//   nose dog, beak, snout                    a small one by default
//   horns, wings, spikes, whiskers           each may have a colour, too
//   glow COLOUR                              its claw marks, and the light behind it at higher grades

#include <string_view>

#include "bodies/body.h"

namespace bodies {

// Returns an empty recipe if `text` is empty or contains a mistake. After a mistake, `fault` contains the wrong word:
// an unknown one, or one like "ears" that lacks its kind.
Recipe PlainBody(std::string_view text, std::string* fault = nullptr);

}  // namespace bodies
