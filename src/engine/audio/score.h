#pragma once
// Scores are the written form of sounds and music. Each word of a voice is one step.
//
//   "reward/coin": {"level": -20, "step": 0.06, "voices": {"a": {"instrument": "coin", "notes": "A5 D6"}}}
//
//   A4        a note                    .    rest        ..  until the bar ends     ...  until the strain ends
//   A4! A4?   louder, softer            -    hold        --  until the bar ends     |    a bar line
//   A4<       swells while it is held
//   C4+E4+G4  at the same time          C4>G4        slides from one to the other
//   C4/D4/E4  all within one step       A4 - - >F4   is held, and slides to F4 at the end
//
// Music has chords and strains, the sections of a piece. Each strain is written once. "form" is the order in which they
// are played, and "like" derives a strain from an earlier one. Four bars are a good length if a tune returns with a
// different ending: "A B A C".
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
// "voices" defines the voices of the piece. A strain only mentions those that differ there: by their notes, which must
// fill the whole strain, or by any other field of ScoreVoice. It can also add voices of its own. A voice without notes
// repeats its pattern from the beginning, or rests if it has none. A voice that the strain sets to null rests, too. A
// piece that is "like" another one can drop a strain by setting it to null.
//
// A chord is a note such as "F#", which can be followed by one of these: m 7 m7 maj7 6 m6 9 5 add9 sus4 sus2 dim dim7
// m7b5 7sus4 aug. "F/A" has a different bass. Any other chord is written note by note, the bass first:
// "D2+C3+F#3+A3+D4".
//
// A number is a note of the current chord: 1 is the bass, 2 to 5 lie above it; "3'" is an octave higher, "1," an octave
// lower. A held number changes with the chord. ">" alone leads to the next chord: it is a step above or below that
// chord's bass.
//
// A voice with its own "step" has its own metre: 1.3333 divides a bar of four beats into three steps.

#include <string>
#include <vector>

#include "engine/base/ordered_map.h"
#include "engine/data/describe.h"

namespace engine {

struct ScoreVoice {
    std::string instrument;
    std::vector<std::string> notes;    // lines, played one after the other
    std::vector<std::string> pattern;  // the same, but repeated
    std::vector<int> bars;             // the first and last bar of a strain in which the pattern is played; empty: all
    float step = 0;                    // as in Score; 0: the same as there
    float level = 0;                   // dB relative to the other voices; at 0 all instruments are equally loud
    float pan = 0;                     // -1 left to 1 right
    float room = 1;                    // factor for the score's room
    float length = 0;                  // seconds that a note is held, plus a step for each "-"; 0: as written
    bool slur = false;                 // joins plain notes (F#4) in one breath, up to a bar line, rest or repeated note
    float loose = 0;                   // seconds by which a note may be early or late
    float attack = -1, decay = -1;     // replace those of the instrument; negative: they don't

    DESCRIBE(ScoreVoice,
             fields(instrument, notes, pattern, bars, step, level, pan, room, length, slur, loose, attack, decay))
};

struct ScoreStrain {
    float level = 0;  // dB relative to the other strains
    std::vector<std::string> chords;
    OrderedMap<std::string, ScoreVoice> voices;

    DESCRIBE(ScoreStrain, fields(level, chords, voices))
};

struct Score {
    float bpm = 0;      // beats per minute; 0: steps are in seconds
    float step = 0.1f;  // beats or seconds from one word to the next
    int bar = 0;        // steps per bar; 0: there are no bars
    int transpose = 0;  // semitones
    bool loop = false;  // ends with its last step; what still rings then is heard at its start
    std::string twin;   // a piece with as many bars; while one of the two plays, the other starts at its position
    float room = 0.25f, room_time = 1.4f;  // volume and seconds of the reverberation
    float level = -20;    // final loudness in LUFS: of loops on average, of others at the loudest moment
    float bright = 8000;  // Hz; higher tones are softened
    std::vector<std::string> chords;
    OrderedMap<std::string, ScoreVoice> voices;
    std::string form;                              // names of strains; empty: each strain once
    OrderedMap<std::string, ScoreStrain> strains;  // empty: the fields above are the only strain
    std::vector<std::string> problems;             // found while reading the score

    DESCRIBE(Score, fields(bpm, step, bar, transpose, loop, twin, room, room_time, level, bright, chords, voices, form,
                           strains))
};

// Reads a score from an entry in a table of sounds. Strains inherit the chords and voices that they don't define.
Score ReadScore(const Json& written, std::string_view source);

// Applies a change to a score. Members that the change doesn't have stay the same, but notes replace a voice's pattern,
// and a pattern its notes.
void ChangeScore(Json& written, const Json& change);

// Returns a message for each voice or strain that `change` sets to null although neither `before` nor `change` has it.
std::vector<std::string> FindUselessRemovals(const Json& change, const Json& before);

}  // namespace engine
