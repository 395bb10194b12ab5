#pragma once
// What loading a battle takes, in the story and in the arena: the fight and the board are two scenes beside each other.

#include <string>

#include "engine/core/scene.h"
#include "engine/core/task.h"

namespace game {

engine::Async<engine::Ref<engine::Scene>> LoadBattleScene(std::string name);  // the active one, once it is there
engine::Async<void> UnloadBattleScene(engine::Ref<engine::Scene> scene);      // nothing for none
engine::Async<void> UnloadBoardScene(engine::Ref<engine::Scene> scene);       // while the fight stays
bool IsBattleReady();  // both systems and what they need; or one of them has gone, or can't be fought
void GiveFirstMove();  // to the player, or to who plays for him

}  // namespace game
