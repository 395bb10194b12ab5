#pragma once
// Turns a score into the notes that each voice plays, with their times.

#include <string>
#include <vector>

#include "engine/audio/harmony.h"
#include "engine/audio/instrument.h"
#include "engine/audio/score.h"

namespace engine {

struct PlayedNote {
    float start = 0;  // seconds
    float loudness = 1;
    Note note;
};

// All notes of a voice that sound alike. If a strain changes its instrument or level, there is another PlayedVoice.
struct PlayedVoice {
    std::string name;
    ScoreVoice manner;
    std::vector<PlayedNote> notes;
};

struct PlayedChord {
    float start = 0, length = 0;  // seconds
    Chord chord;
};

struct PlayedStrain {
    std::string name;
    float start = 0, length = 0;  // seconds
};

struct Performance {
    std::vector<PlayedVoice> voices;
    std::vector<PlayedChord> chords;
    std::vector<PlayedStrain> strains;
    float length = 0;  // seconds, as written; the last notes may ring longer
    std::vector<std::string> problems;
};

Performance Perform(const Score& score);

}  // namespace engine
