#pragma once
// A room between wooden walls: what sounds in it rings on, differently left and right.

#include <array>
#include <cstddef>
#include <vector>

#include "engine/audio/samples.h"

namespace engine {

class Room {
public:
    Room(float seconds, int rate);    // that it rings on, until a thousandth is left
    SoundFrame Next(SoundFrame dry);  // what comes back from the walls, without the sound itself

private:
    static constexpr size_t kWalls = 8;

    // Smears what passes, so that single echoes melt into one sound.
    struct Smear {
        std::vector<float> line;
        size_t at = 0;
        float rumble = 0, low = 0;
        float Next(float in);
    };
    std::array<Smear, 2> smears_;

    // Sound between two walls, which comes back softer, and duller each time. All at once: that is quicker.
    std::array<std::vector<float>, kWalls> lines_;
    std::array<size_t, kWalls> at_ = {};
    std::array<float, kWalls> dull_ = {}, kept_ = {};
    float bright_;
};

}  // namespace engine
