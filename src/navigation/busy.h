#pragma once
// Whether a conversation or a lesson is running. Code that offers the player something, or opens a screen by itself,
// should wait until it ends. These functions return false if the systems for conversations and lessons don't exist, as
// in a battle without the rest of the game.

namespace game {

bool IsDialogueRunning();  // all three are in src/tutorial/dialogue/dialogue_system.cpp
bool IsTutorialRunning();
bool IsDialogueOrTutorialRunning();

}  // namespace game
