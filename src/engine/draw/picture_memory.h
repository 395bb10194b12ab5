#pragma once
// Frees pictures that the player hasn't seen for a while. Screens hold on to their pictures even when the player has
// left them. If all pictures together take too much memory, those that weren't drawn lately are freed, large ones
// first, and made again when needed.

#include <cstddef>
#include <cstdint>

namespace engine::PaintQueue {

// The limit for all pictures that can be made again. Those on screen stay even if they exceed it.
inline constexpr size_t kMostBytes = 48u << 20;

// To be called before each frame is drawn. Also counts these frames.
void EvictUnseen(size_t most_bytes = kMostBytes);

size_t Bytes();    // memory that the pictures take now
uint64_t Drawn();  // number of frames drawn so far

// To be called when a curtain opens. Pictures that are ready by then are shown at once; later ones fade in.
void NoteCurtainOpened();
uint64_t CurtainOpenedAt();

}  // namespace engine::PaintQueue
