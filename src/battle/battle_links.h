#pragma once
// Joins the board and the fight: from then on they talk by these events alone. The same in the story and in the arena.

namespace game {

void LinkCombatAndCollectionSystems();  // nothing while one of them is missing
void UnLinkCombatAndCollectionSystems();
void StopCountingBlocks();  // nobody hears any more of those that are destroyed

}  // namespace game
