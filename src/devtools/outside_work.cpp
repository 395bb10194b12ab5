/*
 * Blocks the calling thread until no HTTP work and no workshop job is left, looking again after at
 * least 20 microseconds.
 */
#include "devtools/outside_work.h"

#include <chrono>
#include <thread>

#include "engine/draw/workshop.h"
#include "engine/platform/http.h"

namespace game {

void WaitForOutsideWork() {
    while (engine::HttpIsBusy() || engine::Workshop::Unfinished() > 0)
        std::this_thread::sleep_for(std::chrono::microseconds(20));
}

}  // namespace game
