#pragma once
// Whether a conversation or a lesson is running. Code that offers the player something, or opens a screen by itself,
// should wait until it ends. These functions return false if there is no system for it, as in a battle without the rest
// of the game.

namespace game {

bool IsTalkRunning();  // all three are in src/tutorial/dialogue/dialogue_system.cpp
bool IsTutorialRunning();
bool IsTalkOrTutorialRunning();

}  // namespace game
