#pragma once
// Instruments: what one note sounds like. All are data; three ways of making sound are enough for every one of them.
//
//   "drum": [
//       {"partials": [[1, 0.8, 1], [1.59, 0.25, 1.7]], "decay": 0.28, "drop": 3},        the skin
//       {"source": "Noise", "fixed": 1500, "decay": 0.05, "volume": 0.3}                 and the hand on it
//   ]

#include <array>
#include <string>
#include <vector>

#include "engine/audio/samples.h"
#include "engine/base/ordered_map.h"
#include "engine/data/describe.h"

namespace engine {

// Struck rings and dies away, as bells and strings do; blown lasts as long as the note.
DESCRIBED_ENUM(SoundOrigin, Struck, Blown, Noise)

struct InstrumentPart {
    SoundOrigin source = SoundOrigin::Struck;
    float volume = 1;
    float attack = 0.002f;  // seconds until it is loud
    float decay = 1;        // struck, noise: seconds until a thousandth is left, for the note A4
    float damp = 0.4f;      // how much sooner high notes die away
    float release = 0.1f;   // seconds of dying away after the note's end; struck: 0 lets it ring
    float fixed = 0;        // Hz, whatever the note; 0: the note's
    float drop = 0;         // semitones that it starts higher, for a moment: skins, drops of water
    float drop_time = 0.03f;

    std::vector<std::array<float, 3>> partials;  // struck: multiple of the note, loudness, how much sooner it dies
    float pluck = 0;                             // struck: or a string, plucked at this part of its length
    float tilt = 1.5f;                           // string, blown: how much softer each higher partial is

    std::vector<float> harmonics;                // blown: the loudness of each; none: all of them, by tilt
    std::vector<std::array<float, 3>> formants;  // blown: Hz, width, loudness: the shape of a mouth or a tube
    int players = 1;                             // blown: that many at once, spread over the sides
    float detune = 7;                            // cents from one side to the middle
    float vibrato = 0;                           // cents
    float scoop = 0;                             // cents that it begins too low
    float breath = 0;

    float narrow = 0.7f;  // noise: 0 lets all below the note pass, else a band around it, narrower towards 1

    DESCRIBE(InstrumentPart, fields(source, volume, attack, decay, damp, release, fixed, drop, drop_time, partials,
                                    pluck, tilt, harmonics, formants, players, detune, vibrato, scoop, breath, narrow))
};
using Instrument = std::vector<InstrumentPart>;
using Instruments = OrderedMap<std::string, Instrument>;

struct Note {
    float from = 440, to = 440;  // Hz; they differ when it slides
    float slide = 0.1f;          // seconds from one to the other
    float length = 0.5f;         // seconds that it is held

    bool swells = false;  // from soft to loud, until its end

    // More notes in the same breath: seconds after its begin, Hz, and for how many seconds it slides there. What is
    // struck is struck for each, but not to slide.
    struct Turn {
        float at, to, slide = 0;
        auto operator<=>(const Turn&) const = default;
    };
    std::vector<Turn> turns;

    auto operator<=>(const Note&) const = default;
};

float RingingTime(const Instrument& instrument, const Note& note);  // seconds until nothing of it is heard
// Into samples that are used again and again: fresh memory for each note would take longer than the notes.
void PlayNote(const Instrument& instrument, const Note& note, int rate, Samples& sound);

}  // namespace engine
