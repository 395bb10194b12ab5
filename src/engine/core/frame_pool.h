#pragma once
// Allocates memory for coroutine frames. Sizes up to 1 KB are rounded up to whole cache lines, and their memory is
// reused for later frames of the same size. For the main thread only.

#include <array>
#include <cstddef>
#include <new>

namespace engine::frame_pool {

#if defined(__SANITIZE_ADDRESS__) || __has_feature(address_sanitizer)
constexpr size_t kMostLines = 0;  // each frame is allocated separately, so that the sanitizer detects use after free
#else
constexpr size_t kMostLines = 16;
#endif
constexpr size_t kLine = 64;

struct Free {
    Free* next;
};
inline constinit std::array<Free*, kMostLines + 1> free_frames{};

void* Refill(size_t lines);

inline void* Take(size_t size) {
    const size_t lines = (size + kLine - 1) / kLine;
    if (lines > kMostLines) return ::operator new(size);
    Free* frame = free_frames[lines];
    if (!frame) return Refill(lines);
    free_frames[lines] = frame->next;
    return frame;
}

inline void GiveBack(void* frame, size_t size) {
    const size_t lines = (size + kLine - 1) / kLine;
    if (lines > kMostLines) return ::operator delete(frame);
    free_frames[lines] = new (frame) Free{free_frames[lines]};
}

}  // namespace engine::frame_pool
