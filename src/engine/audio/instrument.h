#pragma once
// Instruments define how a note sounds. They are data, and all of them use only three ways of making a sound.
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

// Struck sounds ring and die away, like bells and strings. Blown ones last as long as the note.
DESCRIBED_ENUM(SoundOrigin, Struck, Blown, Noise)

struct InstrumentPart {
    SoundOrigin source = SoundOrigin::Struck;
    float volume = 1;
    float attack = 0.002f;    // seconds until full volume
    float decay = 1;          // struck (for the note A4), noise: seconds until a thousandth is left
    float damp = 0.4f;        // struck: how much sooner high notes die away
    float release = 0.1f;     // struck, blown: seconds of fading out at the end of the note; struck: 0 lets it ring
    float fixed = 0;          // Hz, the same for all notes; 0: the pitch of the note
    float drop = 0;           // semitones by which it starts higher, as drums and drops of water do
    float drop_time = 0.03f;  // seconds until most of the drop is over

    std::vector<std::array<float, 3>> partials;  // struck: multiple of the pitch, loudness, how much sooner it fades
    float pluck = 0;                             // struck: adds a string, plucked at this share of its length
    float tilt = 1.5f;                           // string, blown: how much softer higher partials are

    std::vector<float> harmonics;                // blown: loudness of each; empty: all of them, softened by tilt
    std::vector<std::array<float, 3>> formants;  // blown: Hz, width, loudness of the resonances of a mouth or tube
    int players = 1;                             // blown: number of players, spread from left to right
    float detune = 7;                            // cents by which the outer players are out of tune
    float vibrato = 0;                           // cents
    float scoop = 0;                             // cents by which a note starts too low
    float breath = 0;                            // volume of the breathing noise

    float narrow = 0.7f;  // noise: 0 keeps all tones below the note, else a band around it, narrower towards 1

    DESCRIBE(InstrumentPart, fields(source, volume, attack, decay, damp, release, fixed, drop, drop_time, partials,
                                    pluck, tilt, harmonics, formants, players, detune, vibrato, scoop, breath, narrow))
};
using Instrument = std::vector<InstrumentPart>;
using Instruments = OrderedMap<std::string, Instrument>;

struct Note {
    float from = 440, to = 440;  // Hz; different if the note slides
    float slide = 0.1f;          // seconds from one to the other
    float length = 0.5f;         // seconds for which it is held

    bool swells = false;  // gets louder until its end

    // Further notes in the same breath: seconds since the start of the first, Hz, and seconds of the slide to it.
    // Struck instruments are struck again for each, except for slides.
    struct Turn {
        float at, to, slide = 0;
        auto operator<=>(const Turn&) const = default;
    };
    std::vector<Turn> turns;

    auto operator<=>(const Note&) const = default;
};

float RingingTime(const Instrument& instrument, const Note& note);  // seconds until it is inaudible
// Overwrites `sound`. Pass the same one each time, so that its memory is reused.
void PlayNote(const Instrument& instrument, const Note& note, int rate, Samples& sound);

}  // namespace engine
