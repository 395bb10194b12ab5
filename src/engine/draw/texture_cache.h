#pragma once
// Caches rasterised pictures (glyphs, sprites, corners of shapes) on textures, which small pictures share. Memory is
// bounded: if it runs short, a new texture replaces those that were unused for longest.

#include <functional>
#include <memory>
#include <unordered_map>
#include <vector>

#include "engine/draw/device.h"

namespace engine {

struct PictureKey {
    uint64_t what = 0, how = 0;  // which picture; in which size and manner
    bool operator==(const PictureKey&) const = default;

    struct Hash {
        size_t operator()(const PictureKey& key) const {
            const uint64_t mixed = (key.what ^ (key.how * 0x9e3779b97f4a7c15u)) * 0xbf58476d1ce4e5b9u;
            return size_t(mixed ^ (mixed >> 32));
        }
    };
};

struct Region {
    const Texture* texture = nullptr;  // null: an empty picture, like that of a space
    int x = 0, y = 0, width = 0, height = 0;
    int left = 0, top = 0;
};

class TextureCache {
public:
    // The cache calls `before_drop` before it drops a texture that is in use in the current frame. This lets the caller
    // draw what is pending.
    TextureCache(PixelDevice& device, std::function<void()> before_drop)
        : device_(device), before_drop_(std::move(before_drop)) {}

    void NextFrame() { ++frame_; }
    uint64_t FrameNumber() const { return frame_; }  // number of the current frame

    // Returns null if the picture isn't cached.
    const Region* Find(const PictureKey& key) {
        const auto found = places_.find(key);
        if (found == places_.end()) return nullptr;
        if (found->second.page) found->second.page->used = frame_;
        return &found->second.region;
    }
    // Returns the picture for a key. If it isn't cached, `make` has to return it as a Raster.
    template <class Make>
    Region Get(const PictureKey& key, Make make) {
        const Region* found = Find(key);
        return found ? *found : Add(key, make());
    }
    // Like the Get() above, for a bitmap that exists already: copying a large one into a Raster would cost too much.
    Region Get(const PictureKey& key, const Bitmap& bitmap) {
        const Region* found = Find(key);
        return found ? *found : Add(key, bitmap, 0, 0);
    }
    void Clear();

    // Returns a texture with some white in its corner, for plain areas. This is `preferred` if possible, so that
    // drawing needn't change to another texture.
    const Texture* WithWhite(const Texture* preferred);
    static constexpr int kWhite = 4;  // side of the white square, in pixels

    size_t Bytes() const { return bytes_; }

private:
    // A row of pictures on a page. `used`: the width that is taken.
    struct Shelf {
        int y, height, used;
    };
    struct Page {
        std::unique_ptr<Texture> texture;
        std::vector<Shelf> shelves;
        uint64_t used = 0;  // the last frame that needed it
        bool shared = true;
    };
    struct Place {
        Region region;
        Page* page;
    };
    Region Add(const PictureKey& key, const Raster& raster) { return Add(key, raster.bitmap, raster.left, raster.top); }
    Region Add(const PictureKey& key, const Bitmap& bitmap, int left, int top);
    Page& NewPage(int width, int height, bool shared);
    std::vector<std::unique_ptr<Page>>::iterator Oldest();
    void DropOldest();
    static bool Reserve(Page& page, int width, int height, SDL_Point& place);

    PixelDevice& device_;
    std::function<void()> before_drop_;
    std::vector<std::unique_ptr<Page>> pages_;
    std::unordered_map<PictureKey, Place, PictureKey::Hash> places_;
    size_t bytes_ = 0;
    uint64_t frame_ = 1;
};

}  // namespace engine
