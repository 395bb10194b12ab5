/*
 * Lets a program that steps its own frames wait for downloads and painting, and ties the device's
 * clock to frame time.
 */
#include "devtools/background_work.h"

#include <chrono>
#include <thread>

#include "engine/core/clock.h"
#include "engine/draw/paint_queue.h"
#include "engine/platform/http.h"

namespace game {

void WaitForBackgroundWork() {
    while (engine::HttpIsBusy() || engine::PaintQueue::Unfinished() > 0)
        std::this_thread::sleep_for(std::chrono::microseconds(20));
}

void SetClockByFrames(engine::DateTime start) {
    // begin is captured once, so 3 seconds of WorldNow later the clock reads start plus 3 seconds.
    engine::SetDeviceClock([start, begin = engine::Clock::WorldNow()] {
        return start + engine::TimeSpan::FromSeconds(engine::Clock::WorldNow() - begin);
    });
}

}  // namespace game
