#pragma once
// The sample formats: floats while sounds are computed and mixed, and 16-bit integers for finished sounds.

#include <algorithm>
#include <cstdint>
#include <vector>

namespace engine {

inline constexpr int kSampleRate = 44100;  // frames per second

// Longer sounds are music or background noise. They are generated at half the sample rate, which saves half the memory
// and isn't audible: notes contain nothing above 11000 Hz, and noise sounds the same.
inline constexpr float kMaxFullRateLength = 20;  // seconds
inline constexpr int kLongRate = kSampleRate / 2;

struct SoundFrame {
    float left = 0, right = 0;  // full scale is -1 to 1
};
using Samples = std::vector<SoundFrame>;

struct StoredFrame {
    int16_t left = 0, right = 0;
};
struct Recording {
    std::vector<StoredFrame> frames;
    int rate = kSampleRate;  // frames per second
};

inline StoredFrame Store(SoundFrame frame) {
    const auto number = [](float height) {
        return int16_t(std::clamp(height, -1.0f, 1.0f) * 32767 + (height < 0 ? -0.5f : 0.5f));
    };
    return {number(frame.left), number(frame.right)};
}
inline SoundFrame Restore(StoredFrame frame) {
    return {float(frame.left) / 32767, float(frame.right) / 32767};
}

}  // namespace engine
