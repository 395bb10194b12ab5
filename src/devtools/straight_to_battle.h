#pragma once
// Prepares a battle without the way to it.

#include "content/types/vocabulary.h"
#include "engine/core/task.h"

namespace game {

// Prepares a battle of the story, by number; -1: the first one of the chapter where the player is. If the team is
// incomplete, the player's strongest creatures replace it. Then change to the state Battle. Throws std::out_of_range if
// there is no such battle.
engine::Async<void> ChooseBattle(int battle = -1, BattleTier tier = BattleTier::Normal);

}  // namespace game
