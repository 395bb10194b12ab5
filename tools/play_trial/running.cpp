/*
 * Steps the engine's loop until a condition holds, real time runs out or the engine quits.
 */
#include "running.h"

#include "devtools/background_work.h"
#include "engine/core/clock.h"
#include "engine/core/loop.h"

namespace trial {

double Now() {
    return engine::Clock::RealNow();
}

bool Run(const std::function<bool()>& condition, double patience) {
    for (const double end = Now() + patience; !condition();) {
        if (Now() > end || engine::Loop::IsQuitting()) return false;
        game::WaitForBackgroundWork();
        engine::Loop::Step();
    }
    return true;
}

void Pause(double seconds) {
    // Run's default patience applies here, so a pause of 200 seconds would end after about 120.
    Run([end = Now() + seconds] { return Now() >= end; });
}

}  // namespace trial
