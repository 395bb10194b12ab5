#pragma once
// The reverberation of a room with wooden walls, in stereo.

#include <array>
#include <cstddef>
#include <vector>

#include "engine/audio/samples.h"

namespace engine {

class Reverb {
public:
    Reverb(float seconds, int rate);  // seconds until a thousandth of a sound is left
    SoundFrame Next(SoundFrame dry);  // returns only the reverberation, without the sound itself

private:
    static constexpr size_t kWalls = 8;

    // Blurs a sound, so that its echoes merge instead of being heard one by one.
    struct Smear {
        std::vector<float> line;
        size_t at = 0;
        float rumble = 0, low = 0;
        float Next(float in);
    };
    std::array<Smear, 2> smears_;

    // Delay lines: each is the way between two walls, and returns the sound softer and duller every time. They are
    // stored in arrays because it is faster to compute all at once.
    std::array<std::vector<float>, kWalls> lines_;
    std::array<size_t, kWalls> at_ = {};
    std::array<float, kWalls> dull_ = {}, kept_ = {};
    float bright_;
};

}  // namespace engine
