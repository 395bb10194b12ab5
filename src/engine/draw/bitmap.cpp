/*
 * Loads, scales and saves pictures whose colours are kept multiplied by alpha. Decoded surfaces
 * are brought into that form first, and SavePng divides the alpha out again. Smooth scaling goes
 * through Scaled, which filters rows and then columns with weights worked out once per axis;
 * Resized gives it a crisp kernel, Enlarged a soft one before sharpening the result. Halved and
 * SavePng calculate on packed integers, the scaling on floats with four channels.
 */
#include "engine/draw/bitmap.h"

#include <SDL_image.h>

#include <bit>
#include <memory>

#include "engine/base/log.h"

namespace engine {
namespace {

using Floats = float __attribute__((vector_size(16)));  // one pixel: blue, green, red, alpha

// Cubic interpolation that keeps edges crisp (Catmull-Rom).
float Kernel(float x) {
    x = std::abs(x);
    // The weight is 1 at distance 0 and 0 at distances 1 and 2, so a source pixel that is hit
    // exactly keeps its value. Between 1 and 2 it is negative, for example -0.0625 at 1.5, so sums
    // can leave the range of a byte until Pack limits them.
    if (x < 1) return (1.5f * x - 2.5f) * x * x + 1;
    if (x < 2) return ((-0.5f * x + 2.5f) * x - 4) * x + 2;
    return 0;
}

// Softer than Kernel, but without the bright and dark rims that Kernel leaves at edges.
float SoftKernel(float x) {
    x = std::abs(x);
    // Distance 0 weighs 2/3 and distance 1 still 1/6, so neighbours blend in even where a pixel is
    // hit exactly. No weight is negative.
    if (x < 1) return (4 + x * x * (3 * x - 6)) / 6;
    if (x < 2) return (2 - x) * (2 - x) * (2 - x) / 6;
    return 0;
}

// For every target position along one axis: the first source position, and the weights from there on. Positions outside
// the picture count for the pixel at its edge.
struct Weights {
    int taps;
    std::vector<int> first;
    std::vector<float> weight;  // `taps` weights for each position

    // Both sizes must be positive. When shrinking, `spread` widens the kernel so that no source
    // pixel is skipped: from 4 to 2 it is 2, and the kernel reaches 4 pixels to either side. When
    // enlarging, it stays 1.
    Weights(int from, int to, float (*kernel)(float)) {
        const float step = float(from) / float(to), spread = std::max(step, 1.0f);
        const int reach = int(std::ceil(spread * 4)) + 1;
        taps = std::min(reach, from);
        first.resize(size_t(to));
        weight.resize(size_t(to) * size_t(taps));
        for (int i = 0; i < to; ++i) {
            // Pixel centres lie at halves: from 4 to 2, target 0 is centred on 0.5 * 2 - 0.5 =
            // 0.5, midway between sources 0 and 1.
            const float center = (float(i) + 0.5f) * step - 0.5f;
            const int start = int(std::ceil(center - spread * 2)), inside = std::clamp(start, 0, from - taps);
            first[size_t(i)] = inside;
            float* w = &weight[size_t(i) * size_t(taps)];
            float sum = 0;
            for (int at = start; at < start + reach; ++at) {
                const float part = kernel((float(at) - center) / spread);
                // Weights from outside pile up on the pixel at the edge. In the same example
                // `start` is -3 and `inside` 0, so the weights of -3 to 0 all go to pixel 0. The
                // adding relies on the zeros from resize.
                w[std::clamp(at - inside, 0, taps - 1)] += part;
                sum += part;
            }
            // Makes the weights add up to 1, so that an area in one colour keeps it.
            for (int t = 0; t < taps; ++t) w[t] /= sum;
        }
    }
};

Floats Unpack(uint32_t pixel) {
    using Bytes = uint8_t __attribute__((vector_size(4)));
    return __builtin_convertvector(std::bit_cast<Bytes>(pixel), Floats);
}

uint32_t Pack(Floats pixel) {
    // Alpha is limited first because it is the upper limit for the colours: a premultiplied colour
    // above its alpha would be invalid.
    const float alpha = std::clamp(pixel[3], 0.0f, 255.0f);
    const auto part = [&](int i) { return uint32_t(std::clamp(pixel[i], 0.0f, alpha) + 0.5f); };
    return part(0) | part(1) << 8 | part(2) << 16 | uint32_t(alpha + 0.5f) << 24;
}

// `narrow` has the new width but still the old height. It holds unrounded floats, so that rounding
// and limiting happen just once, in Pack. The source must have pixels and the new size must be
// positive.
Bitmap Scaled(const Bitmap& source, int width, int height, float (*kernel)(float)) {
    const Weights across(source.width, width, kernel), down(source.height, height, kernel);
    std::vector<Floats> row(size_t(source.width)), narrow(size_t(width) * size_t(source.height));
    for (int y = 0; y < source.height; ++y) {
        std::transform(source.Row(y), source.Row(y) + source.width, row.begin(), Unpack);
        for (int x = 0; x < width; ++x) {
            const Floats* from = &row[size_t(across.first[size_t(x)])];
            const float* weight = &across.weight[size_t(x) * size_t(across.taps)];
            Floats sum{};
            for (int t = 0; t < across.taps; ++t) sum += from[t] * weight[t];
            narrow[size_t(y) * size_t(width) + size_t(x)] = sum;
        }
    }

    Bitmap result(width, height);
    for (int y = 0; y < height; ++y) {
        const Floats* from = &narrow[size_t(down.first[size_t(y)]) * size_t(width)];
        const float* weight = &down.weight[size_t(y) * size_t(down.taps)];
        for (int x = 0; x < width; ++x) {
            Floats sum{};
            for (int t = 0; t < down.taps; ++t) sum += from[t * width + x] * weight[t];
            result.Row(y)[x] = Pack(sum);
        }
    }
    return result;
}

// Takes over `loaded` and frees it, even if the conversion fails and the result is empty.
Bitmap FromSurface(SDL_Surface* loaded) {
    const std::unique_ptr<SDL_Surface, void (*)(SDL_Surface*)> surface(
        SDL_ConvertSurfaceFormat(loaded, SDL_PIXELFORMAT_ARGB8888, 0), SDL_FreeSurface);
    SDL_FreeSurface(loaded);
    if (!surface) return {};
    Bitmap bitmap(surface->w, surface->h);
    const auto* bytes = static_cast<const uint8_t*>(surface->pixels);
    // Rows of the surface may be padded, so they are `pitch` bytes apart; those of the bitmap
    // follow each other directly.
    SDL_PremultiplyAlpha(surface->w, surface->h, SDL_PIXELFORMAT_ARGB8888, bytes, surface->pitch,
                         SDL_PIXELFORMAT_ARGB8888, bitmap.pixels.data(), surface->w * 4);
    return bitmap;
}

}  // namespace

Color Bitmap::At(int x, int y) const {
    if (x < 0 || y < 0 || x >= width || y >= height) return {0, 0, 0, 0};
    const Floats pixel = Unpack(Row(y)[x]);
    const float alpha = pixel[3];
    // Undoes the multiplication: 0x80400000 has red 64 and alpha 128, which gives red 0.5. With
    // alpha 0 there is nothing to divide by.
    return alpha == 0 ? Color(0, 0, 0, 0) : Color(pixel[2] / alpha, pixel[1] / alpha, pixel[0] / alpha, alpha / 255);
}

Bitmap Resized(const Bitmap& source, int width, int height) {
    if (!source || width <= 0 || height <= 0) return {};
    if (width == source.width && height == source.height) return source;
    return Scaled(source, width, height, Kernel);
}

Bitmap Halved(const Bitmap& source) {
    // Adds up two colour channels at a time: they lie in one number, with 8 free bits above each for its sum.
    constexpr uint32_t kEven = 0x00ff00ff, kRound = 0x00020002;
    // An odd last column or row is dropped: 5 by 3 becomes 2 by 1, and a picture one pixel wide
    // becomes empty.
    Bitmap half(source.width / 2, source.height / 2);
    for (int y = 0; y < half.height; ++y) {
        const uint32_t *above = source.Row(2 * y), *below = source.Row(2 * y + 1);
        uint32_t* to = half.Row(y);
        for (int x = 0; x < half.width; ++x, above += 2, below += 2) {
            // A sum is at most 4 * 255 + 2 = 1022, well within 16 bits. The 2 from kRound makes
            // the later shift round: 1, 0, 0, 1 gives 4 >> 2 = 1.
            const auto sum = [&](int shift) {
                return (above[0] >> shift & kEven) + (above[1] >> shift & kEven) + (below[0] >> shift & kEven) +
                       (below[1] >> shift & kEven) + kRound;
            };
            // The shift pushes low bits of the upper channel into the gap above the lower one, and
            // the mask removes them.
            to[x] = (sum(0) >> 2 & kEven) | (sum(8) >> 2 & kEven) << 8;
        }
    }
    return half;
}

Bitmap Enlarged(const Bitmap& source, int width, int height) {
    // Pushes every pixel away from the average around it, but not beyond the colours found there. This makes blurred
    // edges sharp, without halos beside them.
    const Bitmap soft = Scaled(source, width, height, SoftKernel);
    // The window grows with the scale: from 72 to 288 pixels wide, it reaches 3 to each side. The
    // width decides for both directions.
    const int reach = std::max(1, int(std::ceil(0.75f * float(width) / float(source.width))));
    constexpr float kSharpening = 2.5f;
    struct Around {
        Floats low, high, sum;
    };
    const auto gather = [reach](auto place, int at, int count) {
        // The pixel itself is the start for low and high. Its sum is reset because the loop visits
        // it again.
        Around result = place(at);
        result.sum = Floats{};
        for (int i = at - reach; i <= at + reach; ++i) {
            const Around& near = place(std::clamp(i, 0, count - 1));
            result.low = near.low < result.low ? near.low : result.low;
            result.high = near.high > result.high ? near.high : result.high;
            result.sum += near.sum;
        }
        return result;
    };

    // A ring buffer of rows whose pixels are already combined with those to the left and right. It keeps only the rows
    // within reach.
    const int band = 2 * reach + 1;
    std::vector<Around> rows(size_t(band) * size_t(width)), line(static_cast<size_t>(width));
    // Row y needs the rows from y - reach to y + reach, exactly `band` of them, so each has its
    // own slot. With reach 3, row 7 replaces row 0 when y is 4.
    const auto row = [&](int y) { return rows.data() + size_t(y % band) * size_t(width); };
    int gathered = 0;
    const auto gather_row = [&](int y) {
        for (int x = 0; x < width; ++x)
            line[size_t(x)].low = line[size_t(x)].high = line[size_t(x)].sum = Unpack(soft.Row(y)[x]);
        for (int x = 0; x < width; ++x)
            row(y)[x] = gather([&](int i) -> const Around& { return line[size_t(i)]; }, x, width);
    };
    Bitmap result(width, height);
    // Holds at the borders, too, because clamped positions count repeatedly.
    const float area = float(band * band);
    for (int y = 0; y < height; ++y) {
        for (; gathered < std::min(y + reach + 1, height); ++gathered) gather_row(gathered);
        for (int x = 0; x < width; ++x) {
            const Around around = gather([&](int i) -> const Around& { return row(i)[x]; }, y, height);
            const Floats pixel = Unpack(soft.Row(y)[x]);
            // With a value of 200 and an average of 150, this gives 325, which the next lines
            // limit to the highest value nearby. Even areas don't change.
            Floats pushed = pixel + (pixel - around.sum / area) * kSharpening;
            pushed = pushed < around.low ? around.low : pushed;
            pushed = pushed > around.high ? around.high : pushed;
            result.Row(y)[x] = Pack(pushed);
        }
    }
    return result;
}

Bitmap DecodePicture(std::span<const std::byte> bytes, std::string_view name) {
    // The final 1 makes SDL_image close the stream. The bytes are read in place, so they must last
    // until this returns.
    SDL_Surface* loaded = bytes.empty() ? nullptr : IMG_Load_RW(SDL_RWFromConstMem(bytes.data(), int(bytes.size())), 1);
    if (loaded) return FromSurface(loaded);
    LogError("Picture " + std::string(name) + ": " + (bytes.empty() ? "is empty" : IMG_GetError()));
    return {};
}

Bitmap LoadPicture(const std::string& path) {
    if (SDL_Surface* loaded = IMG_Load(path.c_str())) return FromSurface(loaded);
    LogError("Picture " + path + ": " + IMG_GetError());
    return {};
}

bool SavePng(const Bitmap& bitmap, const std::string& path) {
    // Works on a copy, since the caller's bitmap must stay premultiplied.
    std::vector<uint32_t> pixels = bitmap.pixels;
    for (uint32_t& pixel : pixels) {
        const uint32_t alpha = pixel >> 24;
        if (alpha == 0 || alpha == 255) continue;
        const auto part = [&](int shift) {
            // Divides with rounding: red 64 at alpha 128 becomes (16320 + 64) / 128 = 128.
            return std::min(((pixel >> shift & 255) * 255 + alpha / 2) / alpha, 255u) << shift;
        };
        pixel = alpha << 24 | part(16) | part(8) | part(0);
    }
    // The surface only borrows `pixels`, which must therefore outlive it.
    SDL_Surface* surface = SDL_CreateRGBSurfaceWithFormatFrom(pixels.data(), bitmap.width, bitmap.height, 32,
                                                              bitmap.width * 4, SDL_PIXELFORMAT_ARGB8888);
    const bool saved = surface && IMG_SavePNG(surface, path.c_str()) == 0;
    if (!saved) LogError("Picture " + path + " can't be written: " + SDL_GetError());
    SDL_FreeSurface(surface);
    return saved;
}

}  // namespace engine
