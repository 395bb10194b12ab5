#pragma once
// A picture in memory. Pixels are 0xAARRGGBB with the colours already multiplied by alpha, so that scaling and
// blending leave no fringes. Rows run from the top.

#include <cstdint>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/math.h"

namespace engine {

struct Bitmap {
    int width = 0, height = 0;
    std::vector<uint32_t> pixels;

    Bitmap() = default;
    Bitmap(int width, int height) : width(width), height(height), pixels(size_t(width) * size_t(height)) {}

    explicit operator bool() const { return !pixels.empty(); }
    uint32_t* Row(int y) { return pixels.data() + size_t(y) * size_t(width); }
    const uint32_t* Row(int y) const { return pixels.data() + size_t(y) * size_t(width); }
    Color At(int x, int y) const;  // not multiplied by alpha
};

// A bitmap with the place of its upper left corner. For a glyph, that is relative to the pen on the base line (y up).
struct Raster {
    Bitmap bitmap;
    int left = 0, top = 0;
};

// Scales smoothly, up or down.
Bitmap Resized(const Bitmap& source, int width, int height);

// Halves the size quickly: each pixel is the average of four.
Bitmap Halved(const Bitmap& source);

// Scales a picture up and sharpens its edges. Suits pictures that consist of areas in one colour, such as emoji.
Bitmap Enlarged(const Bitmap& source, int width, int height);

// These decode a PNG or JPEG. If that fails, they log the picture's name and return an empty bitmap.
Bitmap DecodePicture(std::span<const std::byte> bytes, std::string_view name);
Bitmap LoadPicture(const std::string& path);

// Saves a picture with its alpha, and with colours that aren't multiplied by it, as usual in PNG files. Returns false,
// and logs it, if the file can't be written.
bool SavePng(const Bitmap& bitmap, const std::string& path);

}  // namespace engine
