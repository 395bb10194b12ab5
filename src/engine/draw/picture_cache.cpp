#include "engine/draw/picture_cache.h"

#include <algorithm>
#include <chrono>
#include <string_view>

#include "engine/base/disk_cache.h"

namespace engine::PictureCache {
namespace {

std::string FileOf(const Key& wanted) {
    return "picture " + wanted.name;
}

struct Head {
    int32_t width, height;
    uint64_t content_hash;
    explicit Head(const Key& wanted) : width(wanted.width), height(wanted.height), content_hash(wanted.content_hash) {}
    std::string_view Bytes() const { return {reinterpret_cast<const char*>(this), sizeof *this}; }
};

// ---- Packing: a painted pixel differs little from the previous one ----

// The two upper bits of a first byte tell what follows. 0 isn't used.
//   1   a pixel: red, green and blue each differ by -2 to 1 from the previous one. Each has two of the other six bits
//   2   a pixel, with a second byte: green differs by -32 to 31, red and blue by -8 to 7 more than green
//   3   the previous pixel again, 1 to 62 times. Two values are exceptions: after kColor come red, green and blue of a
//       pixel whose alpha stays the same, and after kPixel its alpha, red, green and blue
constexpr uint8_t kNear = 0x40, kWide = 0x80, kAgain = 0xc0, kColor = 0xfe, kPixel = 0xff;
constexpr int kMostAgain = kColor - kAgain;

struct Step {  // the difference between two pixels; each colour wraps around like a byte
    int red, green, blue;
    Step(uint32_t from, uint32_t to)
        : red(int8_t((to >> 16) - (from >> 16))), green(int8_t((to >> 8) - (from >> 8))), blue(int8_t(to - from)) {}
};
constexpr bool Within(int value, int reach) {
    return value >= -reach && value < reach;
}
uint32_t Moved(uint32_t pixel, int red, int green, int blue) {
    return (pixel & 0xff000000) | uint32_t(uint8_t(int(pixel >> 16) + red)) << 16 |
           uint32_t(uint8_t(int(pixel >> 8) + green)) << 8 | uint8_t(int(pixel) + blue);
}

std::string Pack(const Bitmap& bitmap) {
    std::string packed;
    packed.reserve(bitmap.pixels.size());
    const auto put = [&packed](auto... bytes) { (packed.push_back(char(bytes)), ...); };
    uint32_t last = 0;
    int again = 0;
    const auto repeat = [&] {
        for (; again > 0; again -= kMostAgain) put(kAgain + std::min(again, kMostAgain) - 1);
        again = 0;
    };
    for (const uint32_t pixel : bitmap.pixels) {
        if (pixel == last) {
            ++again;
            continue;
        }
        repeat();
        const Step by(last, pixel);
        const int red = by.red - by.green, blue = by.blue - by.green;
        if (pixel >> 24 != last >> 24)
            put(kPixel, pixel >> 24, pixel >> 16, pixel >> 8, pixel);
        else if (Within(by.red, 2) && Within(by.green, 2) && Within(by.blue, 2))
            put(kNear + ((by.red + 2) << 4 | (by.green + 2) << 2 | (by.blue + 2)));
        else if (Within(by.green, 32) && Within(red, 8) && Within(blue, 8))
            put(kWide + by.green + 32, (red + 8) << 4 | (blue + 8));
        else
            put(kColor, pixel >> 16, pixel >> 8, pixel);
        last = pixel;
    }
    repeat();
    return packed;
}

// Returns false if the bytes don't make up the whole picture.
bool Unpack(std::string_view packed, Bitmap& bitmap) {
    size_t at = 0, done = 0;
    uint32_t last = 0;
    const auto next = [&]() -> uint32_t { return at < packed.size() ? uint8_t(packed[at++]) : 0; };
    while (at < packed.size() && done < bitmap.pixels.size()) {
        const uint32_t first = next();
        size_t times = 1;
        if (first >= kColor) {
            const uint32_t alpha = first == kPixel ? next() << 24 : last & 0xff000000;
            const uint32_t red = next() << 16, green = next() << 8;
            last = alpha | red | green | next();
        } else if (first >= kAgain) {
            times = std::min<size_t>(first - kAgain + 1, bitmap.pixels.size() - done);
        } else if (first >= kWide) {
            const int green = int(first) - kWide - 32, others = int(next());
            last = Moved(last, green + (others >> 4) - 8, green, green + (others & 15) - 8);
        } else {
            last = Moved(last, int(first >> 4 & 3) - 2, int(first >> 2 & 3) - 2, int(first & 3) - 2);
        }
        std::fill_n(bitmap.pixels.begin() + std::ptrdiff_t(done), times, last);
        done += times;
    }
    return done == bitmap.pixels.size() && at == packed.size();
}

// Returns an empty bitmap if the picture isn't cached in this size and with this hash.
Bitmap Load(const Key& wanted) {
    const std::string bytes = SharedDiskCache().Read(FileOf(wanted));
    const Head head(wanted);
    Bitmap bitmap(wanted.width, wanted.height);
    if (!bytes.starts_with(head.Bytes()) || !Unpack(std::string_view(bytes).substr(sizeof head), bitmap)) return {};
    return bitmap;
}

}  // namespace

Bitmap Get(const Key& wanted, const std::function<Bitmap()>& paint) {
    using Time = std::chrono::steady_clock;
    constexpr std::chrono::milliseconds kMinPaintingTime(20);
    if (!SharedDiskCache().IsOpen()) return paint();
    if (Bitmap kept = Load(wanted)) return kept;
    const Time::time_point start = Time::now();
    Bitmap painted = paint();
    const bool fits = painted.width == wanted.width && painted.height == wanted.height;
    if (fits && Time::now() - start > kMinPaintingTime)
        SharedDiskCache().Write(FileOf(wanted), std::string(Head(wanted).Bytes()) + Pack(painted));
    return painted;
}

}  // namespace engine::PictureCache
