#pragma once
// Small pictures of the screen on one sheet, a few frames apart, row by row: how something moves, at a glance.
//
//   PictureSheet sheet;
//   for (int frame = 0; frame < 60; ++frame) {
//       Loop::Step();
//       if (frame % 3 == 0) sheet.Add();
//   }
//   sheet.Save("opening.png");

#include <deque>
#include <memory>
#include <string>

#include "engine/draw/bitmap.h"

namespace engine {
class Painter;
}

namespace game {

class PictureSheet {
public:
    PictureSheet();
    ~PictureSheet();

    void Add();                                // the screen as it is now; beyond 40 the first one goes
    bool Save(const std::string& file) const;  // a PNG

private:
    std::unique_ptr<engine::Painter> painter_;
    std::deque<engine::Bitmap> pictures_;
};

}  // namespace game
