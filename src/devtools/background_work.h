#pragma once
// For tests and trials that step frames faster than real time. Downloads and other threads don't get any faster, so
// without waiting for them, loading screens would seem to hang.
//
//   WaitForBackgroundWork();  // before each step, or the results arrive after a random number of frames
//   engine::Loop::Step();

#include "engine/base/date.h"

namespace game {

void WaitForBackgroundWork();

// The time at which most tests and trials begin, so that their results don't depend on the day on which they run.
const engine::DateTime kTestStartTime = engine::DateTime::From(2026, 12, 24, 19);

// Makes the device's clock advance with the frames, not with real time.
void SetClockByFrames(engine::DateTime start = kTestStartTime);

}  // namespace game
