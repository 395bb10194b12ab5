#pragma once
// Sound as numbers: as it is computed and mixed, and the shorter form in which finished sounds are kept.

#include <algorithm>
#include <cstdint>
#include <vector>

namespace engine {

inline constexpr int kSampleRate = 44100;  // frames a second

struct SoundFrame {
    float left = 0, right = 0;  // -1 to 1
};
using Samples = std::vector<SoundFrame>;

struct StoredFrame {
    int16_t left = 0, right = 0;
};
using Recording = std::vector<StoredFrame>;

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
