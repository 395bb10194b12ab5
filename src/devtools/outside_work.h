#pragma once
// For whoever plays faster than the clock. The game's time must not run away from the files and pictures that others
// make for it: a curtain that waits for them would seem to hang.
//
//   WaitForOutsideWork();  // also for what was asked for between two frames: else it comes sooner or later
//   engine::Loop::Step();

#include "engine/base/date.h"

namespace game {

void WaitForOutsideWork();

// When tests and trials begin. What happens in them must not depend on the day on which somebody runs them.
const engine::DateTime kUsualEvening = engine::DateTime::From(2026, 12, 24, 19);

// From now on the device's clock goes with the frames.
void SetClockByFrames(engine::DateTime start = kUsualEvening);

}  // namespace game
