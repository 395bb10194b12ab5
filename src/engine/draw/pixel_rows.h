#pragma once
// The inner loops of the software renderer, which draw rows of pixels over other rows. All pixels are 0xAARRGGBB,
// premultiplied by alpha. Four are processed at a time, with 16 bits for each of their channels.

#include "engine/draw/bitmap.h"

namespace engine::rows {

constexpr uint32_t kWhite = 0xffffffff;

// Some buffers need this many spare pixels at the end, because they are read or written four pixels at a time.
constexpr int kSparePixels = 3;

// Blends a row over another. A tint with alpha 0 adds the colours, like light. `tints` has one tint for each pixel, and
// kSparePixels more; if it is null, `tint` applies to all.
void Blend(uint32_t* target, const uint32_t* source, int count, uint32_t tint, const uint32_t* tints = nullptr);
void Fill(uint32_t* target, int count, uint32_t color);
uint32_t Tinted(uint32_t pixel, uint32_t tint);

// Reads a row of pixels from a picture, along a straight line that begins at (u, v). Positions are in texels, and the
// first texel has its centre at (0.5, 0.5). Beyond an edge, the colour of the edge continues. `to` has room for
// kSparePixels more.
void Sample(const Bitmap& picture, float u, float v, float du, float dv, int count, uint32_t* to);

// Prefetches the next row while the current one is drawn, because the rows of a picture lie far apart in memory.
inline void Prefetch(const uint32_t* next, int count) {
    constexpr int kPixelsPerCacheLine = 16;
    for (int i = 0; i < count; i += kPixelsPerCacheLine) __builtin_prefetch(next + i);
}

}  // namespace engine::rows
