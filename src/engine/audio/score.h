#pragma once
// Scores: sounds and music as they are written down, one word a step.
//
//   "reward/coin": {"level": -20, "step": 0.06, "voices": {"a": {"instrument": "coin", "notes": "A5 D6"}}}
//
//   A4        a note                    .    silence     ..  until the bar ends     ...  until the strain ends
//   A4! A4?   louder, softer            -    held on     --  until the bar ends     |    a bar line
//   A4<       swells while it is held
//   C4+E4+G4  together                  C4>G4        slides from one to the other
//   C4/D4/E4  all within one step       A4 - - >F4   held, and slides there at last: it sinks at its end
//
// Music has chords and strains. A strain is written once; the form says in which order they are played, and "like"
// makes one from an earlier one. Four bars are a good length when a tune comes back with another end: "A B A C".
//
//   "music/kettle": {
//       "bpm": 120, "step": 0.5, "bar": 8, "loop": true, "level": -21,
//       "form": "A B A2",
//       "strains": {
//           "A": {
//               "chords": "Gm | C7 | F/A Bb | D2+C3+F#3+A3+D4",
//               "tune": "G4 - Bb4 . D5 - C5 . | E5 -- | C5 . A4 . D5 . Bb4 . | A4< - - - - - >F#4 ."
//           },
//           "B": {
//               "chords": "Eb | Bb | Cm7 | D7", "level": 1,
//               "tune": { "instrument": "clarinet", "notes": "G5 - - F5 Eb5 - .. | D5 -- | ..." },
//               "drum": null
//           },
//           "A2": { "like": "A", "tune": { "instrument": "cello", "level": -3 } }
//       },
//       "voices": {
//           "tune": { "instrument": "whistle", "slur": true },
//           "bass": { "instrument": "bass", "level": -7, "pattern": "1! . . 1? 5, . > ." },
//           "drum": { "instrument": "drum", "level": -9, "pattern": "D3! . A3? . D3 . A3 . | D3! . A3? . D3 A3? A3 ." }
//       }
//   }
//
// "voices" says who plays, and how. A strain names only those who differ there: by their notes, which fill the whole
// strain, or by anything else that a ScoreVoice has. Whom it doesn't name plays his pattern, from its beginning, again
// and again; without one he rests, as does whom it calls null. A piece that is like another one leaves out a strain in
// the same way.
//
// A chord is a note alone, as "F#", or with one of these behind it: m 7 m7 maj7 6 m6 9 5 add9 sus4 sus2 dim dim7 m7b5
// 7sus4 aug. "F/A" has another bass. All others are written note by note, the bass first: "D2+C3+F#3+A3+D4".
//
// A number is a note of the chord: 1 is the bass, 2 to 5 lie above it; "3'" is an octave higher, "1," one lower. What
// is held changes with the chord. ">" alone leads to the next chord: a step above its bass, or below.
//
// A voice has a metre of its own when it says its "step": in a bar of four beats, 1.3333 makes three of them.

#include <string>
#include <vector>

#include "engine/base/ordered_map.h"
#include "engine/data/describe.h"

namespace engine {

struct ScoreVoice {
    std::string instrument;
    std::vector<std::string> notes;    // lines, one after the other
    std::vector<std::string> pattern;  // the same, but again and again
    std::vector<int> bars;             // from, to: it plays its pattern only in these bars of the strain
    float step = 0;                    // as that of the score; 0: the same
    float level = 0;                   // dB beside the other voices, while heard: no instrument is louder by nature
    float pan = 0;                     // -1 left to 1 right
    float room = 1;                    // factor of the score's
    float length = 0;                  // seconds that each note is held; 0: as written
    bool slur = false;                 // one breath, until a bar ends, a rest, a note that comes again or has a sign
    float loose = 0;                   // seconds by which a note may be early or late
    float attack = -1, decay = -1;     // instead of the instrument's

    DESCRIBE(ScoreVoice,
             fields(instrument, notes, pattern, bars, step, level, pan, room, length, slur, loose, attack, decay))
};

struct ScoreStrain {
    float level = 0;  // dB beside the other strains
    std::vector<std::string> chords;
    OrderedMap<std::string, ScoreVoice> voices;

    DESCRIBE(ScoreStrain, fields(level, chords, voices))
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
    std::string form;                              // names of strains; empty: each once
    OrderedMap<std::string, ScoreStrain> strains;  // none: all stands above
    std::vector<std::string> problems;             // with how it was written

    DESCRIBE(Score, fields(bpm, step, bar, transpose, loop, twin, room, room_time, level, bright, chords, voices, form,
                           strains))
};

// From what stands in a table: each strain gets all that it doesn't say itself.
Score ReadScore(const Json& written, std::string_view source);

// What the change says counts, all else stays.
void ChangeScore(Json& written, const Json& change);

// In words: whom the change calls null, though neither it nor what was there before has such a voice or strain.
std::vector<std::string> LeftOutInVain(const Json& change, const Json& before);

}  // namespace engine
