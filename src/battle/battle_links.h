#pragma once
// Connects events of the board with the combat system, and the other way round. Story and arena battles use the same
// links.

namespace game {

void LinkCombatAndCollectionSystems();  // does nothing unless both systems exist
void UnLinkCombatAndCollectionSystems();
void StopCountingBlocks();  // removes all listeners for destroyed blocks

}  // namespace game
