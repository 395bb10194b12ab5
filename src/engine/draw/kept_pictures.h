#pragma once
// Pictures that took long to paint, kept on disk for the next start (engine/base/kept_files.h).
//
//   return KeptPictures::Get({"lake", 1080, 640}, [] { return PaintLake(); });

#include <cstdint>
#include <functional>
#include <string>

#include "engine/draw/bitmap.h"

namespace engine::KeptPictures {

struct Wanted {
    std::string name;
    int width, height;
    uint32_t made_of = 0;  // a number for what it shows: a picture of anything else is replaced
};

// The kept picture, or else a new one. From any thread.
Bitmap Get(const Wanted& wanted, const std::function<Bitmap()>& paint);

}  // namespace engine::KeptPictures
