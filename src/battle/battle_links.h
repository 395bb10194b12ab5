#pragma once
// Connects the board with the combat system; they communicate only through these events. Story and arena battles use
// the same links.

namespace game {

void LinkCombatAndCollectionSystems();  // does nothing unless both systems exist
void UnLinkCombatAndCollectionSystems();
void StopCountingBlocks();  // removes all listeners for destroyed blocks

}  // namespace game
