#pragma once
// Moves that are only thought through. While `simulating` is set, blocks tell their type and tile, and tiles their
// block, as they would be after those moves; what the player sees stays as it is. So the opponent tries hundreds of
// moves on the board itself, by the very rules that count in earnest, and copies nothing.
//
// It is set, used and cleared within one frame, without any wait.

namespace game {

inline constinit bool simulating = false;  // also known as DropCollectionSystem::IsSimulatingMoves

}  // namespace game
