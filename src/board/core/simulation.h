#pragma once
// Simulated moves. While `simulating` is set, blocks report the type and tile, and tiles the block, that they would
// have after those moves; what the player sees doesn't change. This lets the opponent try hundreds of moves on the
// board itself, by the real rules and without copying anything.
//
// Set and clear `simulating` within one frame, without a co_await in between. Otherwise the rest of the game would see
// the simulated board.

namespace game {

inline constinit bool simulating = false;  // also known as DropCollectionSystem::IsSimulatingMoves

}  // namespace game
