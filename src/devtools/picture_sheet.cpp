/*
 * Draws the current view into one small offscreen painter, reads it back as a bitmap and keeps it
 * until Save lays the pictures out in a grid.
 */
#include "devtools/picture_sheet.h"

#include <algorithm>

#include "engine/view/view.h"

namespace game {
namespace {

constexpr int kWidth = 270, kHeight = 480, kGap = 6;
constexpr size_t kColumns = 8, kMost = 5 * kColumns;

}  // namespace

PictureSheet::PictureSheet() : painter_(engine::Painter::Offscreen(kWidth, kHeight)) {}
// Defined here because the header only declares Painter, and unique_ptr needs the complete type to
// delete it.
PictureSheet::~PictureSheet() = default;

void PictureSheet::Add() {
    painter_->Begin();
    engine::View::Draw(*painter_);
    painter_->End();
    pictures_.push_back(painter_->Read());
    if (pictures_.size() > kMost) pictures_.pop_front();
}

bool PictureSheet::Save(const std::string& file) const {
    const int columns = int(std::min(pictures_.size(), kColumns));
    // Rounds up: ten pictures give (10 + 7) / 8 = 2 rows, and the tenth goes to x = 276, y = 486.
    const int rows = int((pictures_.size() + kColumns - 1) / kColumns);
    engine::Bitmap sheet(columns * (kWidth + kGap), rows * (kHeight + kGap));
    std::ranges::fill(sheet.pixels, 0xff808080);
    for (size_t i = 0; i < pictures_.size(); ++i) {
        const int x = int(i % kColumns) * (kWidth + kGap), y = int(i / kColumns) * (kHeight + kGap);
        for (int row = 0; row < kHeight; ++row) std::copy_n(pictures_[i].Row(row), kWidth, sheet.Row(y + row) + x);
    }
    return sheet && engine::SavePng(sheet, file);
}

}  // namespace game
