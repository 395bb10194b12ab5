#pragma once
// Sound as numbers: as it is computed and mixed, and the shorter form in which finished sounds are kept.

#include <algorithm>
#include <cstdint>
#include <vector>

namespace engine {

inline constexpr int kSampleRate = 44100;  // frames a second

// What is longer than this is music, or a landscape. It has half of the frames and takes half of the memory, and nobody
// hears a difference: no note has more to say above 11000 Hz, and one hiss sounds like another.
inline constexpr float kLong = 20;  // seconds
inline constexpr int kLongRate = kSampleRate / 2;

struct SoundFrame {
    float left = 0, right = 0;  // -1 to 1
};
using Samples = std::vector<SoundFrame>;

struct StoredFrame {
    int16_t left = 0, right = 0;
};
struct Recording {
    std::vector<StoredFrame> frames;
    int rate = kSampleRate;  // frames a second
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
