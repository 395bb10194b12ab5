#pragma once
// Sound as the loudspeakers want it.

#include <vector>

namespace engine {

inline constexpr int kSampleRate = 44100;  // frames a second

struct SoundFrame {
    float left = 0, right = 0;
};
using Samples = std::vector<SoundFrame>;

}  // namespace engine
