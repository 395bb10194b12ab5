#pragma once
// One sheet of small pictures, a moment apart: what led to the end of a run, for those who judge how things move.

#include <deque>
#include <string>

#include "engine/draw/bitmap.h"

namespace app {

class Film {
public:
    explicit Film(double apart) : apart_(apart) {}  // seconds
    bool IsDue(double now) const { return now >= next_; }
    void Add(const engine::Bitmap& picture, double now);
    bool Save(const std::string& file) const;  // in rows, the oldest first

private:
    double apart_, next_ = 0;
    std::deque<engine::Bitmap> pictures_;
};

}  // namespace app
