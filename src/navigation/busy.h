#pragma once
// Whether somebody talks, and whether a lesson runs: nothing is offered meanwhile, and no screen opens by itself. Also
// where neither exists yet, as in a bare fight.

namespace game {

bool IsTalkRunning();  // all three: src/tutorial/dialogue/dialogue_system.cpp
bool IsTutorialRunning();
bool IsTalkOrTutorialRunning();

}  // namespace game
