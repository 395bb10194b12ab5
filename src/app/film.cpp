/*
 * Keeps the latest pictures, reduced to one width, and copies them row by row into a grid when
 * saved. An empty film writes no file.
 */
#include "app/film.h"

#include <algorithm>

namespace app {
namespace {

constexpr int kWidth = 200, kGap = 4, kInARow = 10;
constexpr size_t kMost = 50;

}  // namespace

void Film::Add(const engine::Bitmap& picture, double now) {
    // With pictures 0.5 s apart, one taken at 2.0 makes the next due from 2.499.
    next_ = now + apart_ - 0.001;
    pictures_.push_back(engine::Resized(picture, kWidth, kWidth * picture.height / std::max(picture.width, 1)));
    if (pictures_.size() > kMost) pictures_.pop_front();
}

bool Film::Save(const std::string& file) const {
    if (pictures_.empty()) return false;
    const int count = int(pictures_.size()), height = pictures_.front().height;
    // Rounds the number of rows up: 12 pictures need (12 + 9) / 10 = 2.
    engine::Bitmap sheet(std::min(count, kInARow) * (kWidth + kGap), (count + kInARow - 1) / kInARow * (height + kGap));
    for (int i = 0; i < count; ++i)
        for (int row = 0; row < std::min(height, pictures_[size_t(i)].height); ++row)
            std::copy_n(pictures_[size_t(i)].Row(row), kWidth,
                        sheet.Row(i / kInARow * (height + kGap) + row) + i % kInARow * (kWidth + kGap));
    return engine::SavePng(sheet, file);
}

}  // namespace app
