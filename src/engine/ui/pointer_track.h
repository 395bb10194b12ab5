#pragma once
// Measures the speed of the finger, over the last tenth of a second.

#include <vector>

#include "engine/base/math.h"
#include "engine/core/clock.h"

namespace engine {

class PointerTrack {
public:
    void Clear() { samples_.clear(), speed_ = {}; }
    void Add(Vec2 position) {
        constexpr double kSecondsTracked = 0.1;
        const double now = Clock::RealNow();
        while (samples_.size() > 1 && samples_[1].time <= now - kSecondsTracked) samples_.erase(samples_.begin());
        const double span = samples_.empty() ? 0 : now - samples_.front().time;
        speed_ = span > 0 ? (position - samples_.front().position) / float(span) : Vec2{};
        samples_.push_back({now, position});
    }
    Vec2 Speed() const { return speed_; }  // pixels a second

private:
    struct Sample {
        double time;
        Vec2 position;
    };
    std::vector<Sample> samples_;
    Vec2 speed_;
};

}  // namespace engine
