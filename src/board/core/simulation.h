#pragma once
// Simulated moves. While `simulating` is set, blocks and tiles describe the board after those moves: a block returns
// its simulated type and tile, a tile its simulated block. What the player sees doesn't change. This lets the computer
// try hundreds of moves on the board itself, without copying it.
//
// Set and clear `simulating` within one frame, without a co_await in between. Otherwise the rest of the game would see
// the simulated board.

namespace game {

inline constinit bool simulating = false;  // also known as DropCollectionSystem::IsSimulatingMoves

}  // namespace game
