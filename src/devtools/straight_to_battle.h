#pragma once
// Into a battle without the way there.

#include "content/types/vocabulary.h"
#include "engine/core/task.h"

namespace game {

// Prepares a battle of the story, by number; -1: the first one of the chapter where the player is. Who has no complete
// team gets the strongest that he has. Then change to the state Battle. Throws std::out_of_range for no battle.
engine::Async<void> ChooseBattle(int battle = -1, BattleTier tier = BattleTier::Normal);

}  // namespace game
