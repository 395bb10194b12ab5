#pragma once
// Pictures that took long to paint, kept on disk for the next start. Each build of the program has its own, because its
// painters may have changed.

#include <filesystem>
#include <string>

#include "engine/draw/bitmap.h"

namespace engine::KeptPictures {

// Without a folder nothing is kept. What other builds have left in it is deleted.
void Open(const std::filesystem::path& folder);

// From any thread.
Bitmap Load(const std::string& name);  // none when it isn't there, or not whole
void Save(const std::string& name, const Bitmap& bitmap);

}  // namespace engine::KeptPictures
