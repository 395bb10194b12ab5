#pragma once
// How loud a sound seems to people, who hear middle and high tones better than low ones: in LUFS, dB below the loudest
// that there is. Music of games lies around -20.

#include "engine/audio/samples.h"

namespace engine {

float Loudness(const Samples& sound);            // on the whole
float LoudestMoment(const Samples& sound);       // of its loudest fifth of a second
float LoudnessWhileHeard(const Samples& sound);  // without its pauses

float FromDecibels(float decibels);  // as a factor

}  // namespace engine
