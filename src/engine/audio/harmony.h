#pragma once
// Notes and chords by name. Keys are places on the keyboard: 57 is A4.

#include <array>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

std::optional<int> ReadKey(std::string_view text);  // "F#4"
std::string KeyName(int key);
float HertzOf(int key);
int KeyOf(float hertz);  // the nearest

using Chord = std::vector<int>;  // the bass first

// Notes as they stand, "G2+D3+Bb3", or the name of a chord: "Gm", "C7", "F/A". A name gives a bass in the second octave
// and four notes above C3, so that one chord leads to the next without a leap. Empty when it can't be read.
Chord ReadChord(std::string_view text);
std::string ChordNames();  // for messages: what can stand behind the note

// How often each of the twelve notes occurs in the chords of a piece: that is the scale it is in.
using Scale = std::array<int, 12>;

// The note that leads from the bass of one chord to that of the next: a step above it, or below.
int Towards(const Chord& now, const Chord& next, const Scale& scale);

}  // namespace engine
