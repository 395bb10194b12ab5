#pragma once
// Measures how loud a sound seems to people, who hear middle and high tones better than low ones. The unit is LUFS:
// decibels relative to full scale. Music in games is usually around -20.

#include <span>
#include <vector>

#include "engine/audio/samples.h"

namespace engine {

// Measures one sound, which can be passed in several parts.
class LoudnessMeter {
public:
    explicit LoudnessMeter(int rate = kSampleRate);  // or kLongRate
    void Measure(std::span<const SoundFrame> sound);
    void MeasureSilence(size_t frames);

    float Loudness() const;               // average over everything
    float LoudestMoment() const;          // of the loudest fifth of a second
    float LoudnessWithoutPauses() const;  // leaves out moments below a quarter of the average power

private:
    // Two filters in sequence: one amplifies middle and high tones, the other removes inaudibly low ones.
    struct Filters;
    using Sides = double __attribute__((vector_size(16)));  // left and right, computed with one instruction
    Sides Next(Sides in);
    const Filters& filters_;
    const size_t window_;  // frames in a fiftieth of a second
    Sides before_[2] = {}, between_[2] = {}, after_[2] = {};
    std::vector<double> power_;  // of each window
    size_t heard_ = 0;           // frames measured so far in the last window
};

// These measure a whole sound, whose rate must be kSampleRate.
float Loudness(const Samples& sound);
float LoudestMoment(const Samples& sound);

float FromDecibels(float decibels);  // as a factor

}  // namespace engine
