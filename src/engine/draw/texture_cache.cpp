/*
 * Packs pictures into shared square pages and gives a page of its own to a picture too large to
 * share. Lookups and additions stamp a page with the current frame, and before another page is
 * made, those with the oldest stamps are dropped to keep the memory bounded. Entries point into
 * their pages, so both go together, and a Region is good only as long as its page.
 */
#include "engine/draw/texture_cache.h"

#include <algorithm>

namespace engine {
namespace {

constexpr int kPageSize = 1024;
constexpr size_t kMostBytes = 96u << 20;   // never exceeded, even if one frame needs more
constexpr size_t kUsualBytes = 48u << 20;  // above this, a new texture replaces those unused for kMaxUnusedFrames
constexpr uint64_t kMaxUnusedFrames = 300;

// Adds a rim of transparent pixels, which makes the edges smooth when the picture is scaled or rotated.
void WriteRimmed(Texture& texture, int x, int y, const Bitmap& bitmap) {
    // The rows include the corners, so the columns need only the height of the bitmap.
    const Bitmap row(bitmap.width + 2, 1), column(1, bitmap.height);
    texture.Write(x, y, row);
    texture.Write(x, y + 1, column);
    texture.Write(x + 1, y + 1, bitmap);
    texture.Write(x + 1 + bitmap.width, y + 1, column);
    texture.Write(x, y + 1 + bitmap.height, row);
}

}  // namespace

Region TextureCache::Add(const PictureKey& key, const Bitmap& bitmap, int left, int top) {
    // An empty picture is remembered too, so that it isn't made again. It has no page, so
    // DropOldest() leaves its entry alone.
    if (!bitmap) {
        places_[key] = {Region{}, nullptr};
        return {};
    }
    const int width = bitmap.width + 2, height = bitmap.height + 2;
    SDL_Point place{};
    Page* page = nullptr;
    // The rim counts: a picture 510 pixels wide needs 512 and may share, one of 511 needs 513 and
    // may not.
    if (width > kPageSize / 2 || height > kPageSize / 2) {
        page = &NewPage(width, height, false);
    } else {
        for (const auto& candidate : pages_)
            if (candidate->shared && Reserve(*candidate, width, height, place)) {
                page = candidate.get();
                break;
            }
        if (!page) {
            page = &NewPage(kPageSize, kPageSize, true);
            // This can't fail: at most 512 rows are needed, and 1019 are free below the white
            // square.
            Reserve(*page, width, height, place);
        }
    }
    WriteRimmed(*page->texture, place.x, place.y, bitmap);
    page->used = frame_;
    const Region region{page->texture.get(), place.x + 1, place.y + 1, bitmap.width, bitmap.height, left, top};
    places_[key] = {region, page};
    return region;
}

const Texture* TextureCache::WithWhite(const Texture* preferred) {
    Page* shared = nullptr;
    for (const auto& page : pages_) {
        if (!page->shared) continue;
        if (!shared || page->texture.get() == preferred) shared = page.get();
    }
    if (!shared) shared = &NewPage(kPageSize, kPageSize, true);
    shared->used = frame_;
    return shared->texture.get();
}

TextureCache::Page& TextureCache::NewPage(int width, int height, bool shared) {
    const size_t bytes = size_t(width) * size_t(height) * 4;
    // A page last used in frame 100 counts as unused from frame 401 on.
    while (!pages_.empty() && (bytes_ + bytes > kMostBytes ||
                               (bytes_ + bytes > kUsualBytes && Oldest()->get()->used + kMaxUnusedFrames < frame_)))
        DropOldest();
    bytes_ += bytes;
    pages_.push_back(std::make_unique<Page>());
    Page& page = *pages_.back();
    page.texture = device_.MakeTexture(width, height);
    page.shared = shared;
    if (shared) {
        Bitmap white(kWhite, kWhite);
        std::ranges::fill(white.pixels, 0xffffffff);
        page.texture->Write(0, 0, white);
        // This shelf is full from the start, so nothing is placed beside the white. Its fifth row
        // stays empty.
        page.shelves.push_back({0, kWhite + 1, width});
    }
    // The stamp is still 0, so the caller has to set it, or this page would be the next to go.
    return page;
}

void TextureCache::Clear() {
    before_drop_();
    places_.clear();
    pages_.clear();
    bytes_ = 0;
}

std::vector<std::unique_ptr<TextureCache::Page>>::iterator TextureCache::Oldest() {
    return std::ranges::min_element(pages_, {}, [](const auto& page) { return page->used; });
}

void TextureCache::DropOldest() {
    const auto oldest = Oldest();
    // This comes first, while the texture still exists for what is pending.
    if ((*oldest)->used == frame_) before_drop_();
    std::erase_if(places_, [&](const auto& entry) { return entry.second.page == oldest->get(); });
    const Texture& texture = *(*oldest)->texture;
    bytes_ -= size_t(texture.width) * size_t(texture.height) * 4;
    pages_.erase(oldest);
}

// Finds a place on a page, where each shelf holds pictures of about the same height. Returns false if it has no room.
bool TextureCache::Reserve(Page& page, int width, int height, SDL_Point& place) {
    const int wide = page.texture->width;
    Shelf* best = nullptr;
    for (Shelf& shelf : page.shelves)
        if (shelf.height >= height && shelf.height <= height + 2 + height / 4 && shelf.used + width <= wide &&
            (!best || shelf.height < best->height))
            best = &shelf;
    if (!best) {
        const int y = page.shelves.back().y + page.shelves.back().height;
        const int room = page.texture->height - y;
        if (room < height) return false;
        // Rounding up to a multiple of 4 lets slightly different heights share a shelf: 21 gives
        // 24.
        page.shelves.push_back({y, std::min((height + 3) & ~3, room), 0});
        best = &page.shelves.back();
    }
    place = {best->used, best->y};
    best->used += width;
    return true;
}

}  // namespace engine
