#include "engine/audio/reverb.h"

#include <cmath>

namespace engine {

Reverb::Reverb(float seconds, int rate) : bright_(1 - std::pow(0.45f, float(kSampleRate) / float(rate))) {
    // Prime numbers, so that the echoes of different walls rarely coincide. Otherwise the room would hum.
    constexpr std::array<size_t, kWalls> lengths = {1123, 1361, 1583, 1847, 2111, 2393, 2671, 2999};
    for (size_t i = 0; i < kWalls; ++i) {
        lines_[i].resize(lengths[i] * size_t(rate) / kSampleRate);
        kept_[i] = std::pow(10.0f, -3 * float(lengths[i]) / kSampleRate / seconds);
    }
    smears_[0].line.resize(size_t(241 * rate / kSampleRate));
    smears_[1].line.resize(size_t(337 * rate / kSampleRate));
    for (Smear& smear : smears_) smear.rumble = 0.025f * kSampleRate / float(rate);
}

float Reverb::Smear::Next(float in) {
    low += rumble * (in - low);  // without low tones, which would only rumble
    in -= low;
    float& stored = line[at];
    const float out = stored - 0.6f * in;
    stored = in + 0.6f * out;
    if (++at == line.size()) at = 0;
    return out;
}

SoundFrame Reverb::Next(SoundFrame dry) {
    const std::array<float, 2> in = {smears_[0].Next(dry.left), smears_[1].Next(dry.right)};
    std::array<float, kWalls> back, out;
    for (size_t i = 0; i < kWalls; ++i) back[i] = lines_[i][at_[i]];
    for (size_t i = 0; i < kWalls; ++i) {
        dull_[i] += bright_ * (back[i] - dull_[i]);
        out[i] = dull_[i] * kept_[i];
    }
    float sum = 0;
    for (const float height : out) sum += height;
    for (size_t i = 0; i < kWalls; ++i) {  // each wall reflects the sound to all others
        lines_[i][at_[i]] = in[i % 2] + out[i] - 0.25f * sum;
        if (++at_[i] == lines_[i].size()) at_[i] = 0;
    }
    return {out[0] - out[2] + out[4] - out[6], out[1] - out[3] + out[5] - out[7]};
}

}  // namespace engine
