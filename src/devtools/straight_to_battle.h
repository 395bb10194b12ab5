#pragma once
// Lets tests and developers start a battle from any screen, without going through the map.

#include "content/types/vocabulary.h"
#include "engine/core/task.h"

namespace game {

// Prepares a battle of the story; -1: the first one of the player's chapter, or of chapter 1 if they are still in
// chapter 0. The caller then changes to the state Battle. If the player's first team is incomplete, their strongest
// creatures replace it. Throws std::out_of_range if there is no such battle.
engine::Async<void> ChooseBattle(int battle = -1, BattleTier tier = BattleTier::Normal);

}  // namespace game
