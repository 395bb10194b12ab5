#pragma once
// A condition that is true once the device has been online for `seconds` without a break. As a timeout for a reply, it
// doesn't count the time in which no reply could come.
//
//   co_await engine::Until(ConnectedFor(20));

#include "engine/core/clock.h"
#include "engine/platform/http.h"

namespace game {

class ConnectedFor {
public:
    explicit ConnectedFor(double seconds) : seconds_(seconds) {}
    bool operator()() {
        const double now = engine::Clock::RealNow();
        if (!engine::NetworkReachable()) since_ = now;
        return now >= since_ + seconds_;
    }

private:
    double seconds_, since_ = engine::Clock::RealNow();
};

}  // namespace game
