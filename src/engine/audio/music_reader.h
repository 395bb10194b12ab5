#pragma once
// Music as text, for whoever can't listen to it now, with what an ear would complain of. It finds faults, and no dull
// tunes. Whose name begins with "tune" leads; of the others it reads only what rubs against them.

#include <string>
#include <vector>

#include "engine/audio/instrument.h"
#include "engine/audio/score.h"

namespace engine {

struct ReadStrain {
    std::string name;
    float start = 0, length = 0;       // seconds
    std::string leaders;               // instruments that have the tune
    int lowest = 0, highest = 0;       // keys of the tune; none: nobody leads
    std::vector<int> highest_in = {};  // bars, from 1
    float fits = 0;                    // part of the strong beats on which the tune has a note of the chord
    float rests = 0;                   // part of the time in which nobody leads
    std::string bars;                  // a letter each, the same one where the tune is the same; "." where nobody leads
};

struct ReadMusic {
    std::vector<ReadStrain> strains;  // in the order in which they are played
    // Where, and who: "B 3 tune C#5, second D5". "B 3" is the third bar of strain B.
    std::vector<std::string> rubs;      // half tones that sound together for longer than a moment
    std::vector<std::string> leaps;     // of more than a sixth, which no step back answers
    std::vector<std::string> shrill;    // above C7
    std::vector<std::string> left_out;  // strains that the form doesn't name
    bool loops = false;
};

// For scores without problems that have bars.
ReadMusic ReadAsMusician(const Score& score, const Instruments& instruments);

}  // namespace engine
