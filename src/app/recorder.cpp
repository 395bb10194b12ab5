/*
 * Gathers small pictures, frame times and heard music while the game runs, and writes them to disk
 * at the end. An option with an empty file name switches its part off. EndFrame adds to the
 * records, and Save turns them into files.
 */
#include "app/recorder.h"

#include <algorithm>

#include "app/run.h"
#include "engine/base/log.h"
#include "engine/core/clock.h"

namespace app {

void Recorder::EndFrame() {
    if (!options_.frames.empty()) times_.End(Run::ScreenName());
    if (!options_.music.empty()) music_.Listen(Run::ScreenName());
    if (!options_.film.empty() && engine::Clock::RealNow() >= next_picture_) AddToFilm();
}

bool Recorder::Save() {
    bool done = true;
    if (!options_.frames.empty()) {
        engine::LogInfo(times_.Summary());
        // With &= the other files are still written after one has failed.
        done &= times_.Save(options_.frames);
    }
    if (!options_.music.empty()) done &= music_.Save(options_.music);
    if (!options_.film.empty()) done &= SaveFilm();
    if (!options_.screenshot.empty()) done &= engine::SavePng(window_.Picture(), options_.screenshot);
    return done;
}

// ---- The film: a sheet with small pictures ----

void Recorder::AddToFilm() {
    // The millisecond accepts a frame that comes a trifle early: with 0.1 apart and a picture at
    // 2.0, one at 2.0995 still counts.
    next_picture_ = engine::Clock::RealNow() + options_.apart - 0.001;
    const int width = options_.large ? 360 : 200;  // in large pictures every number is legible, but fewer of them fit
    const engine::Bitmap picture = window_.Picture();
    film_.push_back(engine::Resized(picture, width, width * picture.height / std::max(picture.width, 1)));
    // These limits fill the sheet of SaveFilm: 3 rows of 6, or 5 rows of 10.
    if (film_.size() > (options_.large ? 18 : 50)) film_.pop_front();
}

bool Recorder::SaveFilm() const {
    if (film_.empty()) return false;
    constexpr int kGap = 4;
    const int count = int(film_.size()), columns = std::min(count, options_.large ? 6 : 10);
    const int width = film_.front().width + kGap, height = film_.front().height + kGap;
    // Rows are rounded up: 23 pictures in 10 columns need (23 + 9) / 10 = 3.
    engine::Bitmap sheet(columns * width, (count + columns - 1) / columns * height);
    sheet.pixels.assign(sheet.pixels.size(), 0xff000000);  // black gaps
    // Each cell has the size of the oldest picture. If the window's shape has changed since,
    // higher pictures are cut off and lower ones leave black below.
    for (int i = 0; i < count; ++i)
        for (int row = 0; row < std::min(film_.front().height, film_[size_t(i)].height); ++row)
            std::copy_n(film_[size_t(i)].Row(row), film_.front().width,
                        sheet.Row(i / columns * height + row) + i % columns * width);
    return engine::SavePng(sheet, options_.film);
}

}  // namespace app
