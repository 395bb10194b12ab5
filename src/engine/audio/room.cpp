#include "engine/audio/room.h"

#include <algorithm>
#include <array>
#include <cstddef>

namespace engine {
namespace {

// Sound that comes back from a wall, each time softer and duller.
class Echo {
public:
    explicit Echo(size_t delay) : line_(delay) {}
    float Next(float in) {
        const float out = line_[at_];
        dull_ += 0.6f * (out - dull_);
        line_[at_] = in + dull_ * 0.72f;
        if (++at_ == line_.size()) at_ = 0;
        return out;
    }

private:
    std::vector<float> line_;
    size_t at_ = 0;
    float dull_ = 0;
};

// Smears what passes, so that single echoes melt into one sound.
class Smear {
public:
    explicit Smear(size_t delay) : line_(delay) {}
    float Next(float in) {
        const float stored = line_[at_];
        const float out = stored - 0.5f * in;
        line_[at_] = in + 0.5f * out;
        if (++at_ == line_.size()) at_ = 0;
        return out;
    }

private:
    std::vector<float> line_;
    size_t at_ = 0;
};

// One side of the room. The delays have no common divisor, or the room would hum.
class Side {
public:
    explicit Side(size_t wider)
        : echoes_{Echo(1117 + wider), Echo(1277 + wider), Echo(1423 + wider), Echo(1559 + wider)},
          smears_{Smear(557 + wider), Smear(229 + wider)} {}
    float Next(float in) {
        float out = 0;
        for (Echo& echo : echoes_) out += echo.Next(in);
        for (Smear& smear : smears_) out = smear.Next(out);
        return out * 0.25f;
    }

private:
    std::array<Echo, 4> echoes_;
    std::array<Smear, 2> smears_;
};

}  // namespace

float RoomTail(float amount) {
    return std::clamp(amount, 0.0f, 1.0f) * 1.25f;
}

Samples InRoom(const std::vector<float>& dry, float amount, bool loop) {
    Samples wet(dry.size());
    Side left(0), right(23);
    const int rounds = loop && amount > 0 ? 2 : 1;  // the second round hears the end of the first
    for (int round = 0; round < rounds; ++round) {
        for (size_t i = 0; i < dry.size(); ++i) {
            wet[i] = {dry[i], dry[i]};
            if (amount <= 0) continue;
            wet[i].left += amount * left.Next(dry[i]);
            wet[i].right += amount * right.Next(dry[i]);
        }
    }
    return wet;
}

}  // namespace engine
