#pragma once
// A room between wooden walls: what sounds in it rings on, differently left and right.

#include <array>
#include <cstddef>

#include "engine/audio/samples.h"

namespace engine {

class Room {
public:
    explicit Room(float seconds);     // that it rings on, until a thousandth is left
    SoundFrame Next(SoundFrame dry);  // what comes back from the walls, without the sound itself

private:
    // Sound between two walls, which comes back softer, and duller each time.
    struct Echo {
        std::vector<float> line;
        size_t at = 0;
        float dull = 0, kept = 0;
    };
    // Smears what passes, so that single echoes melt into one sound.
    struct Smear {
        std::vector<float> line;
        size_t at = 0;
        float low = 0;
        float Next(float in);
    };
    std::array<Echo, 8> echoes_;
    std::array<Smear, 2> smears_;
};

}  // namespace engine
