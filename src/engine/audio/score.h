#pragma once
// Scores: sounds and music as they are written down, one word a step.
//
//   "reward/coin": {"level": -20, "step": 0.06, "voices": {"a": {"instrument": "coin", "notes": ["A5 D6"]}}}
//
//   A4   a note          -    held on           A4!   louder
//   .    silence         |    a bar line        A4?   softer
//   C4+E4+G4  together   C4>G4  sliding
//
// The chords of a piece are written once. A voice with a pattern plays their notes, counted from the lowest, in each
// bar: "1 3 4 3". "1," is an octave lower, "3'" one higher.

#include <string>
#include <vector>

#include "engine/audio/instrument.h"

namespace engine {

struct ScoreVoice {
    std::string instrument = "marimba";
    std::vector<std::string> notes;    // lines, one after the other
    std::vector<std::string> pattern;  // one a bar, again and again
    std::vector<int> bars;             // from, to: it plays its pattern only there
    float step = 0;                    // as that of the score; 0: the same
    float level = 0;                // dB beside the other voices, while it is heard. No instrument is louder by nature
    float pan = 0;                  // -1 left to 1 right
    float room = 1;                 // factor of the score's
    float length = 0;               // seconds that each note is held; 0: as written
    bool slur = false;              // one breath to the end of a bar, a rest, or a note that comes again
    float loose = 0;                // seconds by which a note may be early or late
    float attack = -1, decay = -1;  // instead of the instrument's

    DESCRIBE(ScoreVoice,
             fields(instrument, notes, pattern, bars, step, level, pan, room, length, slur, loose, attack, decay))
};

struct Score {
    float bpm = 0;      // beats a minute; 0: steps are in seconds
    float step = 0.1f;  // beats or seconds from one word to the next
    int bar = 0;        // steps; 0: there are no bars
    int transpose = 0;  // semitones
    bool loop = false;  // ends with its last step, and rings on into its start
    std::string twin;   // a piece that has the same bars. Whichever starts while the other plays goes on from there
    float room = 0.25f, room_time = 1.4f;  // how much, and for how many seconds
    float level = -20;    // how loud it comes out, in LUFS: a loop on the whole, others at their loudest
    float bright = 8000;  // Hz: softer above
    std::vector<std::string> chords;
    OrderedMap<std::string, ScoreVoice> voices;

    DESCRIBE(Score, fields(bpm, step, bar, transpose, loop, twin, room, room_time, level, bright, chords, voices))
};

// What the players make of it.
struct PlayedNote {
    float start = 0;  // seconds
    float loudness = 1;
    Note note;
};
struct Performance {
    std::vector<std::vector<PlayedNote>> voices;  // in the order of the score
    float length = 0;                             // seconds of what is written; the sound rings on
    std::vector<std::string> problems;
};

Performance Perform(const Score& score);

}  // namespace engine
