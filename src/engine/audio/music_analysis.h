#pragma once
// Describes a piece of music in text, for people and tools that can't listen to it, and lists faults that a listener
// would notice. It can't tell whether a tune is dull. Voices whose names begin with "tune" play the melody; the others
// are only checked for shrill notes and dissonances.

#include <string>
#include <vector>

#include "engine/audio/instrument.h"
#include "engine/audio/score.h"

namespace engine {

struct StrainAnalysis {
    std::string name;
    float start = 0, length = 0;       // seconds
    std::string leaders;               // instruments that play the tune
    int lowest = 0, highest = 0;       // keys of the tune; 0 if there is none
    std::vector<int> highest_in = {};  // the bars with the highest key, counted from 1
    float fits = 0;                    // share of the tune's notes on strong beats that fit the chord; 1 without any
    float rests = 0;                   // share of the time without a tune
    std::string bars;                  // a letter for each bar, the same for the same tune; "." if no note begins there
};

struct MusicAnalysis {
    std::vector<StrainAnalysis> strains;  // in the order in which they are played
    // Remarks. Those about notes begin with the place: "B 3 tune C#5, second D5" is about the third bar of strain B.
    std::vector<std::string> rubs;      // dissonances (minor seconds and ninths) that last more than a moment
    std::vector<std::string> leaps;     // by more than a sixth, without a step back afterwards
    std::vector<std::string> shrill;    // notes above C7
    std::vector<std::string> left_out;  // strains that the form doesn't name
    bool loops = false;
};

// The score must have bars, and no problems.
MusicAnalysis AnalyseMusic(const Score& score, const Instruments& instruments);

}  // namespace engine
