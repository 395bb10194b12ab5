#pragma once
// Keeps rasterised pictures (glyphs, emoji, shape corners) on shared textures, each at the size it is shown at. Memory
// is bounded: the texture that was left unused for longest makes room, and early when that was a while ago.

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
    const Texture* texture = nullptr;  // none: an empty picture, like a space
    int x = 0, y = 0, width = 0, height = 0;
    int left = 0, top = 0;
};

class TextureCache {
public:
    // `before_drop` is called when a texture goes that this picture has used, so that what waits can still be drawn.
    TextureCache(PixelDevice& device, std::function<void()> before_drop)
        : device_(device), before_drop_(std::move(before_drop)) {}

    void NextPicture() { ++picture_; }
    uint64_t Picture() const { return picture_; }  // counts what has been drawn

    // Null when there is none.
    const Region* Find(const PictureKey& key) {
        const auto found = places_.find(key);
        if (found == places_.end()) return nullptr;
        if (found->second.page) found->second.page->used = picture_;
        return &found->second.region;
    }
    // The picture under the key, made by `make` (giving a Raster) when it isn't there.
    template <class Make>
    Region Get(const PictureKey& key, Make make) {
        const Region* found = Find(key);
        return found ? *found : Add(key, make());
    }
    // The same for one that is there already: large ones are too dear to copy.
    Region Get(const PictureKey& key, const Bitmap& bitmap) {
        const Region* found = Find(key);
        return found ? *found : Add(key, bitmap, 0, 0);
    }
    void Clear();

    // A texture with some white in its corner, for plain areas: `preferred` when it has, so that drawing goes on there.
    const Texture* WithWhite(const Texture* preferred);
    static constexpr int kWhite = 4;  // the white square's size

    size_t Bytes() const { return bytes_; }

private:
    struct Shelf {
        int y, height, used;
    };
    struct Page {
        std::unique_ptr<Texture> texture;
        std::vector<Shelf> shelves;
        uint64_t used = 0;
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
    uint64_t picture_ = 1;
};

}  // namespace engine
