#pragma once
// How loud a sound seems to people, who hear middle and high tones better than low ones: in LUFS, dB below the loudest
// that there is. Music of games lies around -20.

#include <span>
#include <vector>

#include "engine/audio/samples.h"

namespace engine {

// Hears a sound, or one part of it after the other.
class Ear {
public:
    explicit Ear(int rate = kSampleRate);  // or half of that
    void Hear(std::span<const SoundFrame> sound);
    void HearNothing(size_t frames);

    float Loudness() const;       // on the whole
    float LoudestMoment() const;  // of the loudest fifth of a second
    float WhileHeard() const;     // without the pauses

private:
    // What middle and high tones have more of, and what nobody hears: two filters, one after the other.
    struct Filters;
    using Sides = double __attribute__((vector_size(16)));  // left and right, which the processor computes at once
    Sides Next(Sides in);
    const Filters& filters_;
    const size_t window_;  // frames of a fiftieth of a second
    Sides before_[2] = {}, between_[2] = {}, after_[2] = {};
    std::vector<double> power_;  // of each window
    size_t heard_ = 0;           // frames of the last one
};

float Loudness(const Samples& sound);  // at the usual rate
float LoudestMoment(const Samples& sound);

float FromDecibels(float decibels);  // as a factor

}  // namespace engine
