#pragma once
// For whoever plays faster than the clock. The game's time must not run away from the files and pictures that others
// make for it: a curtain that waits for them would seem to hang.
//
//   engine::Loop::Step();
//   WaitForOutsideWork();

namespace game {

void WaitForOutsideWork();

}  // namespace game
