#pragma once
// Pictures that took long to paint, kept on disk for the next start. Each build of the program has its own, because its
// painters may have changed. They never take more than 48 MB.
//
//   return KeptPictures::Get({"lake", 1080, 640}, [] { return PaintLake(); });

#include <cstdint>
#include <filesystem>
#include <functional>
#include <string>

#include "engine/draw/bitmap.h"

namespace engine::KeptPictures {

// Without a folder nothing is kept. What other builds have left in it is deleted.
void Open(const std::filesystem::path& folder);

struct Wanted {
    std::string name;
    int width, height;
    uint32_t made_of = 0;  // a number for what it shows: a picture of anything else is replaced
};

// The kept picture, or else a new one. From any thread.
Bitmap Get(const Wanted& wanted, const std::function<Bitmap()>& paint);

}  // namespace engine::KeptPictures
