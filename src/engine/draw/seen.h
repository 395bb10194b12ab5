#pragma once
// What the workshop knows of who looks at its pictures. A screen that was left still holds its own: large ones that
// nobody has seen for a while are let go of, and made again when they are wanted again. So memory stays bounded.

#include <cstddef>
#include <cstdint>

namespace engine::Workshop {

inline constexpr size_t kMostBytes = 48u << 20;  // of all that can be made again; what is on screen stays anyway

// Once for each picture of the game that is drawn.
void PutAwayUnseen(size_t most_bytes = kMostBytes);

size_t Bytes();     // that these pictures take now
uint64_t Drawn();  // pictures of the game, so far

// A curtain opens: what is ready by now is there at once, and doesn't fade in like what comes late.
void Uncover();
uint64_t UncoveredAt();

}  // namespace engine::Workshop
