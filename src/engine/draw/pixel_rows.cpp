#include "engine/draw/pixel_rows.h"

#include <algorithm>
#include <limits>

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
      dy_(Parts(dv)) {}

void Sampler::Row(int count, uint32_t* to) {
    const auto steps_inside = [](int at, int step, int most) {
        if (at < 0 || at > most) return 0;
        return step > 0 ? (most - at) / step : step < 0 ? at / -step : std::numeric_limits<int>::max();
    };
    while (count > 0) {
        const int inside = std::min(steps_inside(x_, dx_, most_x_), steps_inside(y_, dy_, most_y_));
        const int some = std::clamp(inside, 1, count);
        if (inside == 0)
            Edge(to);
        else if (dy_ == 0 && dx_ > 0 && int64_t(dx_) * (some + 1) < int64_t(kMostColumns - 4) * kOne)
            Upright(some, to);
        else
            Turned(some, to);
        x_ += some * dx_;
        y_ += some * dy_;
        to += some;
        count -= some;
    }
}

namespace {

using Signed = int16_t __attribute__((vector_size(16)));  // two texels

Signed Between(Signed from, Signed to, Words parts) {  // of 65536
    return from + ((to - from) * Signed(parts >> 9) >> 7);
}
Words Lanes(int first, int second) {
    const auto a = uint16_t(first), b = uint16_t(second);
    return {a, a, a, a, b, b, b, b};
}
// Two pixels, each from a texel and its right neighbour.
Words Across(Signed first, Signed second, Words parts) {
    return Words(Between(__builtin_shufflevector(first, second, 0, 1, 2, 3, 8, 9, 10, 11),
                         __builtin_shufflevector(first, second, 4, 5, 6, 7, 12, 13, 14, 15), parts));
}

}  // namespace

// All pixels lie between the same two rows of texels: those are weighed once, and then neighbours in the result.
void Sampler::Upright(int count, uint32_t* to) const {
    alignas(16) int16_t columns[kMostColumns * 4];
    const uint32_t* above = texels_ + (y_ >> 16) * width_ + (x_ >> 16);
    const uint32_t* below = above + width_;
    int x = x_ & (kOne - 1);
    const int texels = (x + dx_ * count) / kOne + 2;
    const Words down = Lanes(y_, y_);
    for (int i = 0; i < texels; i += 2) {
        const int pair = std::min(i, texels - 2);
        const Signed column = Between(Signed(Load(above + pair)), Signed(Load(below + pair)), down);
        std::memcpy(columns + pair * 4, &column, sizeof column);
    }
    const auto pair_at = [&columns](int place) {
        Signed pair;
        std::memcpy(&pair, columns + (place >> 16) * 4, sizeof pair);
        return pair;
    };
    Words right = Lanes(x, x + dx_);
    const auto two_steps = uint16_t(2 * dx_);
    for (int i = 0; i < count; i += 2) {
        Store(to + i, Across(pair_at(x), pair_at(x + dx_), right));
        x += 2 * dx_;
        right += two_steps;
    }
}

void Sampler::Turned(int count, uint32_t* to) const {
    int x = x_, y = y_;
    Words right = Lanes(x, x + dx_), down = Lanes(y, y);
    const auto two_steps = uint16_t(2 * dx_), step_down = uint16_t(dy_);
    const auto column = [&] {
        const uint32_t* texel = texels_ + (y >> 16) * width_ + (x >> 16);
        const Signed result = Between(Signed(Load(texel)), Signed(Load(texel + width_)), down);
        x += dx_;
        y += dy_;
        down += step_down;
        return result;
    };
    for (int i = 0; i < count; i += 2) {
        const Signed first = column(), second = column();
        Store(to + i, Across(first, second, right));
        right += two_steps;
    }
}

void Sampler::Edge(uint32_t* to) const {
    const int x = std::clamp(x_, 0, most_x_), y = std::clamp(y_, 0, most_y_);
    const uint32_t* texel = texels_ + (y >> 16) * width_ + (x >> 16);
    const Signed column = Between(Signed(Load(texel)), Signed(Load(texel + width_)), Lanes(y, y));
    uint32_t both[2];
    Store(both, Across(column, column, Lanes(x, x)));
    *to = both[0];
}

}  // namespace engine::rows
