/*
 * Shrinks each picture to a common width as it arrives, drops the oldest beyond the limit, and
 * pastes the rest into a grid when saved. The oldest one left sets the height of all rows, so
 * taller pictures are cut off at the bottom.
 */
#include "app/contact_sheet.h"

#include <algorithm>

namespace app {

constexpr int kGap = 4;

void ContactSheet::Add(const engine::Bitmap& picture, double now) {
    // A millisecond of slack, so that rounding doesn't delay a picture by a whole frame.
    next_ = now + apart_ - 0.001;
    pictures_.push_back(engine::Resized(picture, width_, width_ * picture.height / std::max(picture.width, 1)));
    if (pictures_.size() > max_count_) pictures_.pop_front();
}

bool ContactSheet::Save(const std::string& file) const {
    if (pictures_.empty()) return false;
    const int count = int(pictures_.size()), height = pictures_.front().height;
    engine::Bitmap sheet(std::min(count, columns_) * (width_ + kGap),
                         (count + columns_ - 1) / columns_ * (height + kGap));
    sheet.pixels.assign(sheet.pixels.size(), 0xff000000);  // black gaps
    for (int i = 0; i < count; ++i)
        for (int row = 0; row < std::min(height, pictures_[size_t(i)].height); ++row)
            std::copy_n(pictures_[size_t(i)].Row(row), width_,
                        sheet.Row(i / columns_ * (height + kGap) + row) + i % columns_ * (width_ + kGap));
    return engine::SavePng(sheet, file);
}

}  // namespace app
