#pragma once
// What the players make of a score: who plays which note when.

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

// A voice, as long as it sounds the same: another instrument or level in a strain makes another one.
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
    float length = 0;  // seconds of what is written; the sound rings on
    std::vector<std::string> problems;
};

Performance Perform(const Score& score);

}  // namespace engine
