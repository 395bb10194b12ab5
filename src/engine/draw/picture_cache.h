#pragma once
// A cache on disk for pictures that take long to paint (see engine/base/disk_cache.h).
//
//   return PictureCache::Get({"lake", 1080, 640}, [] { return PaintLake(); });

#include <cstdint>
#include <functional>
#include <string>

#include "engine/draw/bitmap.h"

namespace engine::PictureCache {

struct Key {
    std::string name;
    int width, height;
    uint32_t content_hash = 0;  // a hash of what the picture shows; a cached picture with another hash isn't used
};

// Returns the cached picture, or else paints it, and caches it if that took long. Thread-safe.
Bitmap Get(const Key& wanted, const std::function<Bitmap()>& paint);

}  // namespace engine::PictureCache
