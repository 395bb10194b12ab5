/*
 * Supplies the real time against which StillBackground measures its delay.
 */
#include "engine/view/still_background.h"

#include "engine/core/clock.h"

namespace engine {

REGISTER(StillBackground)

double StillBackground::RealTime() {
    return Clock::RealNow();
}

}  // namespace engine
