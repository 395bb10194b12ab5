#pragma once
// Sound as numbers: as it is computed and mixed, and the shorter form in which finished sounds are kept.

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

}  // namespace engine
