#pragma once
// Short sounds and simple music made from a description, so that the game needs no recordings:
//
//   {"voices": [{"wave": "bell", "notes": "E5 G5 C6", "step": 0.08, "decay": 0.9}], "room": 0.3}
//
// Notes come one a step: "C5", "F#4" or "Bb4"; "C4+E4+G4" together; "C4>C5" sliding upwards; "." for silence.

#include <string>
#include <vector>

#include "engine/audio/samples.h"
#include "engine/data/describe.h"

namespace engine {

struct ToneVoice {
    std::string wave = "bell";  // bell, pluck, wood, soft, reed, sine; noise, whose notes say how bright it is
    std::string notes = "A4";
    float step = 0.12f;     // seconds from one note to the next
    float attack = 0.004f;  // seconds to full loudness,
    float hold = 0;         // of staying there,
    float decay = 0.6f;     // and of dying away
    float volume = 0.5f;
    DESCRIBE(ToneVoice, fields(wave, notes, step, attack, hold, decay, volume))
};

struct Tone {
    std::vector<ToneVoice> voices;
    float room = 0.2f;  // how much the sound rings on, 0 to 1
    bool loop = false;  // ends with its last step and rings on into its start; shorter voices begin again and again
    DESCRIBE(Tone, fields(voices, room, loop))
};

// What is wrong with the description, in words; empty when nothing is.
std::string ToneProblem(const Tone& tone);

float ToneLength(const Tone& tone);  // in seconds
Samples RenderTone(const Tone& tone);

}  // namespace engine
