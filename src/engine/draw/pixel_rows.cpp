#include "engine/draw/pixel_rows.h"

#include <algorithm>
#include <bit>
#include <cmath>
#include <cstring>

// Functions with this mark are compiled twice; a machine with wide registers (AVX2) uses the version for them.
#if defined(__x86_64__) && !__has_feature(address_sanitizer)
#define FOR_WIDE_REGISTERS_TOO __attribute__((target_clones("avx2", "default")))
#else
#define FOR_WIDE_REGISTERS_TOO
#endif
#define PART_OF_THEM [[gnu::always_inline]] inline

namespace engine::rows {
namespace {

constexpr int kLanes = 4;

// Four pixels. In a struct, because functions for different registers can't pass plain vectors to each other.
struct Words {
    using Vector = uint16_t __attribute__((vector_size(32)));
    using Bytes = uint8_t __attribute__((vector_size(16)));
    Vector all;
};

PART_OF_THEM Words Load(const uint32_t* pixels) {
    Words::Bytes bytes;
    std::memcpy(&bytes, pixels, sizeof bytes);
    return {__builtin_convertvector(bytes, Words::Vector)};
}
PART_OF_THEM Words Same(uint32_t pixel) {
    const uint32_t all[kLanes] = {pixel, pixel, pixel, pixel};
    return Load(all);
}
PART_OF_THEM void Store(uint32_t* pixels, const Words& words) {
    const Words::Bytes bytes = __builtin_convertvector(words.all, Words::Bytes);
    std::memcpy(pixels, &bytes, sizeof bytes);
}
// LoadFew and StoreFew handle one to three pixels without a buffer in memory: the processor would have to wait for it.
using Halves = uint64_t __attribute__((vector_size(16)));
PART_OF_THEM Words LoadFew(const uint32_t* pixels, int count) {
    uint64_t first = pixels[0], last = 0;
    if (count > 1) std::memcpy(&first, pixels, sizeof first);
    if (count > 2) last = pixels[2];
    return {__builtin_convertvector(std::bit_cast<Words::Bytes>(Halves{first, last}), Words::Vector)};
}
PART_OF_THEM void StoreFew(uint32_t* pixels, int count, const Words& words) {
    const auto halves = std::bit_cast<Halves>(__builtin_convertvector(words.all, Words::Bytes));
    const uint64_t first = halves[0];
    if (count == 1) return void(pixels[0] = uint32_t(first));
    std::memcpy(pixels, &first, sizeof first);
    if (count > 2) pixels[2] = uint32_t(halves[1]);
}
PART_OF_THEM Words Multiply(const Words& a, const Words& b) {  // 255 stands for 1
    const Words::Vector product = a.all * b.all + 128;
    return {(product + (product >> 8)) >> 8};
}
PART_OF_THEM Words Over(const Words& top, const Words& ground) {
    const Words::Vector alpha =
        __builtin_shufflevector(top.all, top.all, 3, 3, 3, 3, 7, 7, 7, 7, 11, 11, 11, 11, 15, 15, 15, 15);
    return {top.all + Multiply(ground, {255 - alpha}).all};
}
// Added light can exceed white, so the sum is clamped.
PART_OF_THEM Words UpToWhite(const Words& sum) {
    return {sum.all > 255 ? Words::Vector{} + 255 : sum.all};
}

enum class Tint { None, Light, One, Many };

template <Tint kind>
PART_OF_THEM Words Mixed(const Words& top, const Words& ground, const Words& tint) {
    if constexpr (kind == Tint::None) return Over(top, ground);
    if constexpr (kind == Tint::One) return Over(Multiply(top, tint), ground);
    if constexpr (kind == Tint::Light) return UpToWhite({Multiply(top, tint).all + ground.all});
    return UpToWhite(Over(Multiply(top, tint), ground));  // some of the tints may add light
}

// Blends four pixels at a time, and skips them if all four are empty. The last one to three are done separately.
template <Tint kind>
PART_OF_THEM void BlendAs(uint32_t* target, const uint32_t* source, int count, uint32_t one, const uint32_t* tints) {
    Words tint = Same(one);
    int i = 0;
    for (; i + kLanes <= count; i += kLanes) {
        uint64_t pairs[2];
        std::memcpy(pairs, source + i, sizeof pairs);
        if ((pairs[0] | pairs[1]) == 0) continue;
        if constexpr (kind == Tint::Many) tint = Load(tints + i);
        Store(target + i, Mixed<kind>(Load(source + i), Load(target + i), tint));
    }
    const int few = count - i;
    if (few == 0) return;
    if constexpr (kind == Tint::Many) tint = Load(tints + i);
    StoreFew(target + i, few, Mixed<kind>(LoadFew(source + i, few), LoadFew(target + i, few), tint));
}

}  // namespace

FOR_WIDE_REGISTERS_TOO
void Blend(uint32_t* target, const uint32_t* source, int count, uint32_t tint, const uint32_t* tints) {
    if (tints)
        BlendAs<Tint::Many>(target, source, count, tint, tints);
    else if (tint >> 24 == 0)
        BlendAs<Tint::Light>(target, source, count, tint, tints);
    else if (tint == kWhite)
        BlendAs<Tint::None>(target, source, count, tint, tints);
    else
        BlendAs<Tint::One>(target, source, count, tint, tints);
}

FOR_WIDE_REGISTERS_TOO
void Fill(uint32_t* target, int count, uint32_t color) {
    if (color >> 24 == 255) return void(std::fill_n(target, count, color));
    const Words top = Same(color);
    int i = 0;
    for (; i + kLanes <= count; i += kLanes) Store(target + i, UpToWhite(Over(top, Load(target + i))));
    if (const int few = count - i; few > 0) StoreFew(target + i, few, UpToWhite(Over(top, LoadFew(target + i, few))));
}

uint32_t Tinted(uint32_t pixel, uint32_t tint) {
    uint32_t all[kLanes];
    Store(all, Multiply(Same(pixel), Same(tint)));
    return all[0];
}

// ---- Sampling a picture ----

namespace {

constexpr int kOne = 65536, kMostColumns = 512;  // positions are integers, in 65536ths of a texel

// Like Words, but signed, for differences.
struct Numbers {
    using Vector = int16_t __attribute__((vector_size(32)));
    Vector all;
};

PART_OF_THEM Numbers Between(const Numbers& from, const Numbers& to, const Words& parts) {  // `parts`: 65536ths of `to`
    return {from.all + ((to.all - from.all) * Numbers::Vector(parts.all >> 9) >> 7)};
}
PART_OF_THEM Words Lanes(int a, int b, int c, int d) {
    const auto w = uint16_t(a), x = uint16_t(b), y = uint16_t(c), z = uint16_t(d);
    return {Words::Vector{w, w, w, w, x, x, x, x, y, y, y, y, z, z, z, z}};
}

// Loads two neighbouring pixels from each of two places.
PART_OF_THEM Numbers Pairs(const uint32_t* first, const uint32_t* second) {
    uint32_t both[kLanes];
    std::memcpy(both, first, 8);
    std::memcpy(both + 2, second, 8);
    return {Numbers::Vector(Load(both).all)};
}
// Stores four pixels, each interpolated between its texel and the one to the right. `even` has both texels for pixels 0
// and 2, `odd` those for 1 and 3.
PART_OF_THEM void StoreAcross(uint32_t* to, const Numbers& even, const Numbers& odd, const Words& parts) {
    const Numbers left{
        __builtin_shufflevector(even.all, odd.all, 0, 1, 2, 3, 16, 17, 18, 19, 8, 9, 10, 11, 24, 25, 26, 27)};
    const Numbers right{
        __builtin_shufflevector(even.all, odd.all, 4, 5, 6, 7, 20, 21, 22, 23, 12, 13, 14, 15, 28, 29, 30, 31)};
    Store(to, {Words::Vector(Between(left, right, parts).all)});
}

// A straight line through a picture. Positions and steps are in parts of kOne.
struct Walk {
    const uint32_t* texels;
    int width, x, y, dx, dy;

    const uint32_t* At(int column, int row) const { return texels + (row >> 16) * width + (column >> 16); }
};

// For lines that stay between the same two rows of texels. First these rows are interpolated into one, then each pixel
// between two neighbours in it. If the line leans a little, the weights of the two rows change on the way.
PART_OF_THEM void SampleUpright(const Walk& walk, int count, uint32_t* to) {
    alignas(32) int16_t columns[kMostColumns * 4];
    const uint32_t* above = walk.At(walk.x, walk.y);
    const uint32_t* below = above + walk.width;
    int x = walk.x & (kOne - 1);
    const int dx = walk.dx, texels = (x + dx * count) / kOne + 2;
    Prefetch(below + walk.width, texels);
    // How much the weight changes from texel to texel.
    const int lean = walk.dy == 0 ? 0 : int(int64_t(walk.dy) * kOne / dx);
    Words down = Lanes(walk.y, walk.y, walk.y, walk.y);
    const auto weigh = [&](int i, const Words& upper, const Words& lower) __attribute__((always_inline)) {
        if (lean != 0) {
            const int weight = std::clamp((walk.y & (kOne - 1)) + lean * (i + 1), 0, kOne - 1);
            down = Lanes(weight, weight, weight, weight);
        }
        const Numbers column = Between({Numbers::Vector(upper.all)}, {Numbers::Vector(lower.all)}, down);
        std::memcpy(columns + i * 4, &column, sizeof column);
    };
    if (texels < kLanes) weigh(0, LoadFew(above, texels), LoadFew(below, texels));
    for (int i = 0; i < texels && texels >= kLanes; i += kLanes) {
        const int four = std::min(i, texels - kLanes);
        weigh(four, Load(above + four), Load(below + four));
    }
    const auto pairs_at = [&](int first, int second) __attribute__((always_inline)) {
        Numbers pairs;
        std::memcpy(&pairs, columns + (first >> 16) * 4, 16);
        std::memcpy(reinterpret_cast<char*>(&pairs) + 16, columns + (second >> 16) * 4, 16);
        return pairs;
    };
    Words right = Lanes(x, x + dx, x + 2 * dx, x + 3 * dx);
    const auto steps = uint16_t(kLanes * dx);
    for (int i = 0; i < count; i += kLanes) {
        StoreAcross(to + i, pairs_at(x, x + 2 * dx), pairs_at(x + dx, x + 3 * dx), right);
        x += kLanes * dx;
        right.all += steps;
    }
}

PART_OF_THEM void SampleTurned(const Walk& walk, int count, uint32_t* to) {
    const int dx = walk.dx, dy = walk.dy;
    int x = walk.x, y = walk.y;
    const auto four = [&](int i, int second, int third, int fourth, const Words& right, const Words& even,
                          const Words& odd) __attribute__((always_inline)) {
        const uint32_t *a = walk.At(x, y), *b = walk.At(x + second * dx, y + second * dy),
                       *c = walk.At(x + third * dx, y + third * dy), *d = walk.At(x + fourth * dx, y + fourth * dy);
        StoreAcross(to + i, Between(Pairs(a, c), Pairs(a + walk.width, c + walk.width), even),
                    Between(Pairs(b, d), Pairs(b + walk.width, d + walk.width), odd), right);
    };
    Words right = Lanes(x, x + dx, x + 2 * dx, x + 3 * dx), even = Lanes(y, y, y + 2 * dy, y + 2 * dy),
          odd = Lanes(y + dy, y + dy, y + 3 * dy, y + 3 * dy);
    int i = 0;
    for (; i + kLanes <= count; i += kLanes) {
        for (const int row : {2, 3}) Prefetch(walk.At(x, y) + row * walk.width, 1);
        four(i, 1, 2, 3, right, even, odd);
        x += kLanes * dx;
        y += kLanes * dy;
        right.all += uint16_t(kLanes * dx);
        even.all += uint16_t(kLanes * dy);
        odd.all += uint16_t(kLanes * dy);
    }
    // The last pixel is repeated, because those after it may lie outside the picture.
    if (const int last = count - i - 1; last >= 0)
        four(i, std::min(1, last), std::min(2, last), last, right, even, odd);
}

}  // namespace

FOR_WIDE_REGISTERS_TOO
void Sample(const Bitmap& picture, float u, float v, float du, float dv, int count, uint32_t* to) {
    const auto parts = [](float texels) { return int(std::floor(texels * float(kOne) + 0.5f)); };
    const int most_x = (picture.width - 1) * kOne - 1, most_y = (picture.height - 1) * kOne - 1;
    Walk walk{picture.pixels.data(), picture.width, parts(u - 0.5f), parts(v - 0.5f), parts(du), parts(dv)};
    const auto steps_inside = [&count](int at, int step, int most) {
        if (at < 0 || at > most) return 0;
        // Nearly always, all steps lie inside.
        if (const int64_t end = at + int64_t(step) * count; end >= 0 && end <= most) return count;
        return step > 0 ? (most - at) / step : at / -step;
    };
    // Returns how many steps stay between the same two rows, or 0 if the line leans too much for SampleUpright.
    const auto steps_in_row = [](const Walk& at) {
        constexpr int kMinColumnsPerRow = 64;
        if (std::abs(at.dy) > at.dx / kMinColumnsPerRow) return 0;
        const int below = at.y & (kOne - 1);
        return at.dy > 0 ? (kOne - 1 - below) / at.dy + 1 : below / -at.dy + 1;
    };
    if (walk.dy == 0) walk.y = std::clamp(walk.y, 0, most_y);
    while (count > 0) {
        const int inside = std::min(steps_inside(walk.x, walk.dx, most_x), steps_inside(walk.y, walk.dy, most_y));
        int steps = std::clamp(inside, 1, count);
        if (inside == 0) {
            Walk edge = walk;
            edge.x = std::clamp(walk.x, 0, most_x);
            edge.y = std::clamp(walk.y, 0, most_y);
            SampleTurned(edge, 1, to);
        } else if (const int in_row = walk.dy == 0 ? steps : std::min(steps_in_row(walk), steps);
                   in_row >= std::min(steps, 2 * kLanes) && walk.dx > 0 &&
                   int64_t(walk.dx) * (in_row + kSparePixels) < int64_t(kMostColumns - 4) * kOne) {
            steps = in_row;
            SampleUpright(walk, steps, to);
        } else {
            SampleTurned(walk, steps, to);
        }
        walk.x += steps * walk.dx;
        walk.y += steps * walk.dy;
        to += steps;
        count -= steps;
    }
}

}  // namespace engine::rows
