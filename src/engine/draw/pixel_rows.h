#pragma once
// The inner loops of drawing with the processor: rows of pixels onto rows of pixels. All are 0xAARRGGBB, multiplied by
// alpha. Two at a time, with sixteen bits for each of their colours.

#include <cmath>
#include <cstring>

#include "engine/draw/bitmap.h"

namespace engine::rows {

using Bytes = uint8_t __attribute__((vector_size(8)));
using Words = uint16_t __attribute__((vector_size(16)));

inline Words Load(const uint32_t* pixels) {
    Bytes bytes;
    std::memcpy(&bytes, pixels, sizeof bytes);
    return __builtin_convertvector(bytes, Words);
}
inline Words Twice(uint32_t pixel) {
    const uint32_t both[2] = {pixel, pixel};
    return Load(both);
}
inline void Store(uint32_t* pixels, Words words) {
    const Bytes bytes = __builtin_convertvector(words, Bytes);
    std::memcpy(pixels, &bytes, sizeof bytes);
}
inline Words Multiply(Words a, Words b) {  // as parts of 255
    const Words product = a * b + 128;
    return (product + (product >> 8)) >> 8;
}
inline uint32_t Tinted(uint32_t pixel, uint32_t tint) {
    uint32_t both[2];
    Store(both, Multiply(Twice(pixel), Twice(tint)));
    return both[0];
}

constexpr uint32_t kWhite = 0xffffffff;

// Lays a row over another. A tint without alpha adds light. `tints` holds one for each pixel, or is null: then `tint`
// goes for all. Rows that are written or hold tints have room for an even number.
void Blend(uint32_t* target, const uint32_t* source, int count, uint32_t tint, const uint32_t* tints = nullptr);
void Fill(uint32_t* target, int count, uint32_t color);

// Walks over a picture in a straight line. Positions are counted in parts of a texel; texel centres lie at halves. Past
// an edge, its colour goes on.
class Sampler {
public:
    Sampler(const Bitmap& picture, float u, float v, float du, float dv);
    void Row(int count, uint32_t* to);  // which has room for an even number

private:
    static constexpr int kOne = 65536, kMostColumns = 512;
    static int Parts(float texels) { return int(std::floor(texels * float(kOne) + 0.5f)); }
    void Upright(int count, uint32_t* to) const;  // these two write two pixels at a time
    void Turned(int count, uint32_t* to) const;
    void Edge(uint32_t* to) const;

    const uint32_t* const texels_;
    const int width_, most_x_, most_y_;
    int x_, y_;
    const int dx_, dy_;
};

}  // namespace engine::rows
