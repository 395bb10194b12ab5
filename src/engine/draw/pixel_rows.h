#pragma once
// The inner loops of drawing with the processor: rows of pixels onto rows of pixels. All are 0xAARRGGBB, multiplied by
// alpha. Four at a time, with sixteen bits for each of their colours.

#include "engine/draw/bitmap.h"

namespace engine::rows {

constexpr uint32_t kWhite = 0xffffffff;

// What is written by fours needs so much room behind its end.
constexpr int kRoom = 3;

// Lays a row over another. A tint without alpha adds light. `tints` holds one for each pixel, or is null: then `tint`
// goes for all.
void Blend(uint32_t* target, const uint32_t* source, int count, uint32_t tint, const uint32_t* tints = nullptr);
void Fill(uint32_t* target, int count, uint32_t color);
uint32_t Tinted(uint32_t pixel, uint32_t tint);

// A row of pixels out of a picture, on a straight line from (u, v). Positions are counted in texels, whose centres lie
// at halves. Past an edge, its colour goes on. `to` has kRoom.
void Sample(const Bitmap& picture, float u, float v, float du, float dv, int count, uint32_t* to);

// Rows of a picture lie far apart in memory: whoever asks for the next one while he draws this one needn't wait for it.
inline void Await(const uint32_t* next, int count) {
    constexpr int kAtOnce = 16;
    for (int i = 0; i < count; i += kAtOnce) __builtin_prefetch(next + i);
}

}  // namespace engine::rows
