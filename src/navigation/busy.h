#pragma once
// Whether a conversation or a lesson is running. Until it ends, nothing is offered to the player, and no screen opens
// by itself. These functions return false if there is no system for it, as in a battle without the rest of the game.

namespace game {

bool IsTalkRunning();  // all three are in src/tutorial/dialogue/dialogue_system.cpp
bool IsTutorialRunning();
bool IsTalkOrTutorialRunning();

}  // namespace game
