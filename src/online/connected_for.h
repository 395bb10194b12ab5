#pragma once
// A condition that holds once there has been a connection for so many seconds, without a break. Whoever waits for an
// answer may wonder then; before, nobody could give one.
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
