#include "engine/draw/pixel_rows.h"

#include <algorithm>

namespace engine::rows {
namespace {

Words Over(Words top, Words ground) {
    const Words alpha = __builtin_shufflevector(top, top, 3, 3, 3, 3, 7, 7, 7, 7);
    return top + Multiply(ground, 255 - alpha);
}
// Light can pass white: the sum must stop there.
Words Added(Words light, Words ground) {
    const Words sum = light + ground;
    return sum > 255 ? Words{} + 255 : sum;
}

// Goes through a row by twos and skips what is empty. The last one of an odd number is done apart.
template <class Mix>
void EachTwo(uint32_t* target, const uint32_t* source, int count, Mix mix) {
    int i = 0;
    for (; i + 2 <= count; i += 2) {
        uint64_t both;
        std::memcpy(&both, source + i, sizeof both);
        if (both != 0) Store(target + i, mix(Load(source + i), Load(target + i), i));
    }
    if (i == count || !source[i]) return;
    uint32_t both[2];
    Store(both, mix(Twice(source[i]), Twice(target[i]), i));
    target[i] = both[0];
}

}  // namespace

void Blend(uint32_t* target, const uint32_t* source, int count, uint32_t tint, const uint32_t* tints) {
    const Words all = Twice(tint);
    if (tints)  // some of them may add light
        EachTwo(target, source, count, [tints](Words top, Words ground, int i) {
            const Words tinted = Multiply(top, Load(tints + i)), sum = Over(tinted, ground);
            return sum > 255 ? Words{} + 255 : sum;
        });
    else if (tint >> 24 == 0)
        EachTwo(target, source, count,
                [all](Words top, Words ground, int) { return Added(Multiply(top, all), ground); });
    else if (tint == kWhite)
        EachTwo(target, source, count, [](Words top, Words ground, int) { return Over(top, ground); });
    else
        EachTwo(target, source, count,
                [all](Words top, Words ground, int) { return Over(Multiply(top, all), ground); });
}

void Fill(uint32_t* target, int count, uint32_t color) {
    if (color >> 24 == 255) return void(std::fill_n(target, count, color));
    const Words top = Twice(color);
    const auto mix = [&](Words ground) {
        const Words sum = Over(top, ground);
        return sum > 255 ? Words{} + 255 : sum;
    };
    int i = 0;
    for (; i + 2 <= count; i += 2) Store(target + i, mix(Load(target + i)));
    if (i == count) return;
    uint32_t both[2];
    Store(both, mix(Twice(target[i])));
    target[i] = both[0];
}

Sampler::Sampler(const Bitmap& picture, float u, float v, float du, float dv)
    : texels_(picture.pixels.data()),
      width_(picture.width),
      most_x_((width_ - 1) * kOne - 1),
      most_y_((picture.height - 1) * kOne - 1),
      x_(Parts(u - 0.5f)),
      y_(Parts(v - 0.5f)),
      dx_(Parts(du)),
      dy_(Parts(dv)),
      right_(Words{} + uint16_t(x_)),
      down_(Words{} + uint16_t(y_)) {}

void Sampler::Row(int count, uint32_t* to) {
    const auto inside = [](int from, int step, int steps, int most) {
        const int64_t last = from + int64_t(step) * steps;
        return from >= 0 && from <= most && last >= 0 && last <= most;
    };
    if (inside(x_, dx_, count, most_x_) && inside(y_, dy_, count, most_y_)) {
        for (int i = 0; i < count; i += 2) {
            const Words first = Next(x_, y_), second = Next(x_, y_);
            Store(to + i, __builtin_shufflevector(first, second, 0, 1, 2, 3, 8, 9, 10, 11));
        }
        return;
    }
    for (int i = 0; i < count; ++i) {
        const int x = std::clamp(x_, 0, most_x_), y = std::clamp(y_, 0, most_y_);
        right_ = Words{} + uint16_t(x);
        down_ = Words{} + uint16_t(y);
        uint32_t both[2];
        Store(both, Next(x, y));
        to[i] = both[0];
    }
}

// The four texels around the position, weighed, in the lower half; then a step on. The parts right of and below the
// texel stand ready in every lane, and stepping wraps them round as it should.
Words Sampler::Next(int x, int y) {
    using Signed = int16_t __attribute__((vector_size(16)));
    const uint32_t* texel = texels_ + (y >> 16) * width_ + (x >> 16);
    const Signed above = Signed(Load(texel)), below = Signed(Load(texel + width_));
    const Signed column = above + ((below - above) * Signed(down_ >> 9) >> 7);
    const Signed other = __builtin_shufflevector(column, column, 4, 5, 6, 7, 4, 5, 6, 7);
    const Signed result = column + ((other - column) * Signed(right_ >> 9) >> 7);
    x_ += dx_;
    y_ += dy_;
    right_ += uint16_t(dx_);
    down_ += uint16_t(dy_);
    return Words(result);
}

}  // namespace engine::rows
