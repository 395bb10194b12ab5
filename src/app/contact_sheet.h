#pragma once
// Collects the last pictures of a run on one sheet, to judge how things move.

#include <deque>
#include <string>

#include "engine/draw/bitmap.h"

namespace app {

class ContactSheet {
public:
    // The pictures are `apart` seconds apart. In large pictures every number is legible, but fewer of them fit.
    explicit ContactSheet(double apart, bool large = false)
        : apart_(apart), width_(large ? 360 : 200), columns_(large ? 6 : 10), max_count_(large ? 18 : 50) {}
    bool IsDue(double now) const { return now >= next_; }
    void Add(const engine::Bitmap& picture, double now);
    bool Save(const std::string& file) const;  // in rows, the oldest first

private:
    double apart_, next_ = 0;
    int width_, columns_;
    size_t max_count_;
    std::deque<engine::Bitmap> pictures_;
};

}  // namespace app
