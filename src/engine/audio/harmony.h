#pragma once
// Reads and names notes and chords. Keys are numbers on the keyboard: 57 is A4.

#include <array>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

std::optional<int> ReadKey(std::string_view text);  // "F#4"; none if the text is invalid
std::string KeyName(int key);
float HertzOf(int key);
int KeyOf(float hertz);  // the nearest key

using Chord = std::vector<int>;  // keys, the bass first

// Reads a chord from its notes, "G2+D3+Bb3", or from its name: "Gm", "C7", "F/A". A name stands for a bass between C2
// and B2, and four notes from C3 on, in the same range for all chords, so that there are no leaps. Returns an empty
// chord if the text is invalid.
Chord ReadChord(std::string_view text);
std::string ChordNames();  // for messages: all names that can follow the root note

// How often each of the twelve notes occurs in the chords of a piece. The frequent ones form its scale.
using Scale = std::array<int, 12>;

// Returns the note that leads from one bass to the next: a step above or below the next one.
int LeadingNote(const Chord& now, const Chord& next, const Scale& scale);

}  // namespace engine
