/*
 * Picks a raster size for the size at which a picture is shown, then finds or makes that raster in
 * the texture cache. Get() asks SizeFor(), may cut the result to a quarter for a soft picture, and
 * looks it up by key. On a miss it either builds the raster at once through Place(), or counts the
 * request and starts a job for it, while a halved size stands in. Presence() works apart from
 * this, with its own record of pictures that were missing.
 */
#include "engine/draw/rasters.h"

#include <cmath>

#include "engine/draw/picture_look.h"
#include "engine/draw/picture_memory.h"

namespace engine {
namespace {

constexpr float kEnlargedScales[] = {1.5f, 2, 3, 4, 6};  // beyond the last, drawing stretches them
constexpr int kMaxSmallSide = 256;                       // pixels; larger pictures get no enlarged copies

bool IsSmall(const Bitmap& bitmap) {
    return bitmap.width <= kMaxSmallSide && bitmap.height <= kMaxSmallSide;
}

// A soft picture has no edges anywhere, like a glow or a bank of mist. It looks the same at a quarter of its size.
constexpr int kReduction = 4;

// Compares the pixels of each 4 x 4 cell with a blend of four pixels at its corners, channel by
// channel, and gives up at the first that differs too much.
bool IsSoft(const Bitmap& bitmap) {
    // Of 255. Smaller differences can't be seen.
    constexpr int kMaxDifference = 12;
    if (std::min(bitmap.width, bitmap.height) <= 2 * kReduction) return false;  // too small to tell
    for (int y = 0; y + kReduction < bitmap.height; y += kReduction)
        for (int x = 0; x + kReduction < bitmap.width; x += kReduction) {
            const uint32_t *above = bitmap.Row(y) + x, *below = bitmap.Row(y + kReduction) + x;
            for (int shift = 0; shift < 32; shift += 8) {
                const auto part = [shift](uint32_t pixel) { return int(pixel >> shift & 255); };
                for (int down = 0; down < kReduction; ++down) {
                    // Nothing is divided: `left` and `right` are 4 times too large and `smooth` 16
                    // times, so the pixel and the limit are multiplied by 16 as well. Halfway
                    // between 0 and 100, `smooth` is 800; a pixel of 60 (960) passes, one of 63
                    // (1008) fails.
                    const int left = part(above[0]) * (kReduction - down) + part(below[0]) * down;
                    const int right = part(above[kReduction]) * (kReduction - down) + part(below[kReduction]) * down;
                    const uint32_t* row = bitmap.Row(y + down) + x;
                    for (int across = 0; across < kReduction; ++across) {
                        const int smooth = left * (kReduction - across) + right * across;
                        if (std::abs(part(row[across]) * kReduction * kReduction - smooth) >
                            kMaxDifference * kReduction * kReduction)
                            return false;
                    }
                }
            }
        }
    return true;
}

SDL_Point Times(const Bitmap& bitmap, float scale) {
    return {std::max(int(std::lround(float(bitmap.width) * scale)), 1),
            std::max(int(std::lround(float(bitmap.height) * scale)), 1)};
}

// Stops before the size falls below the request: 100 x 60 at a scale of 0.3 becomes 50 x 30, and
// the remaining 0.6 allows no further step.
SDL_Point HalvedSize(const Bitmap& bitmap, float scale) {
    SDL_Point size{bitmap.width, bitmap.height};
    for (; scale <= 0.5f && size.x > 2 && size.y > 2; scale *= 2) size = {size.x / 2, size.y / 2};
    return size;
}

SDL_Point SizeFor(const Bitmap& bitmap, float width, float height, Rasters::Fit fit) {
    // The larger ratio counts, so that the raster suffices in both directions.
    const float scale = std::max(width / float(bitmap.width), height / float(bitmap.height));
    if (fit == Rasters::Fit::Halved) return HalvedSize(bitmap, scale);
    if (scale > 1) {
        if (!IsSmall(bitmap)) return {bitmap.width, bitmap.height};
        // The search excludes the last entry, so a scale beyond all of them yields that entry
        // instead of the array's end: 2.5 gives 3, and 9 gives 6.
        return Times(bitmap, *std::lower_bound(std::begin(kEnlargedScales), std::end(kEnlargedScales) - 1, scale));
    }
    if (fit == Rasters::Fit::Exact)
        return {std::max(int(std::lround(width)), 1), std::max(int(std::lround(height)), 1)};
    if (!IsSmall(bitmap)) return HalvedSize(bitmap, scale);
    constexpr float kSizeRatio = 0.7f;
    // Shrinks in steps of 0.7 without going below the request: 0.6 gives 0.7. Pictures of similar
    // size thus share a raster.
    float near = 1;
    while (near * kSizeRatio > scale && near > 1.0f / 64) near *= kSizeRatio;
    return Times(bitmap, near);
}

Bitmap Scaled(const Bitmap& bitmap, SDL_Point size) {
    if (size.x == bitmap.width && size.y == bitmap.height) return bitmap;
    if (size.x > bitmap.width && size.y > bitmap.height) return Enlarged(bitmap, size.x, size.y);
    if (IsSmall(bitmap) || size.x > bitmap.width / 2) return Resized(bitmap, size.x, size.y);
    // Halving first leaves the last resize less than a factor of two in width: 1000 to 300 goes by
    // way of 500.
    Bitmap half = Halved(bitmap);
    while (size.x <= half.width / 2) half = Halved(half);
    return half.width == size.x && half.height == size.y ? half : Resized(half, size.x, size.y);
}

Bitmap MakeRaster(const Bitmap& bitmap, SDL_Point size, Rasters::Version version) {
    Bitmap made = Scaled(bitmap, size);
    return version == Rasters::Version::Silhouette ? Silhouette(std::move(made)) : made;
}

// The version takes the low 8 bits next to the id, so a silhouette never shares an entry with the
// plain picture of the same size.
PictureKey KeyOf(const Sprite::Picture& picture, SDL_Point size, Rasters::Version version) {
    return {picture.id << 8 | uint64_t(version), uint64_t(size.x) << 32 | uint64_t(size.y)};
}

}  // namespace

Rastered Rasters::Get(const Sprite::Picture& picture, float width, float height, Fit fit, Version version) {
    if (picture.small && width <= picture.small->size.x && height <= picture.small->size.y)
        return Get(*picture.small, width, height, fit, version);
    const Bitmap& bitmap = picture.Pixels();
    SDL_Point size = SizeFor(bitmap, width, height, fit);
    // IsSoft() comes last because its first call for a picture scans the pixels. A quarter is also
    // a halved size, so it counts as simple below and needs no job.
    if ((fit == Fit::Near || size.x > bitmap.width) && size.x > bitmap.width / kReduction && IsSoft(picture))
        size = {bitmap.width / kReduction, bitmap.height / kReduction};
    const PictureKey key = KeyOf(picture, size, version);
    if (const Region* known = cache_.Find(key)) return {*known, size};

    const SDL_Point simple =
        HalvedSize(bitmap, std::max(float(size.x) / float(bitmap.width), float(size.y) / float(bitmap.height)));
    const bool is_simple = simple.x == size.x && simple.y == size.y, is_larger = size.x > bitmap.width;
    if (patient || is_simple || (IsSmall(bitmap) && !is_larger)) return {Place(key, bitmap, size, version), size};

    // A reduced size is only made if it is needed repeatedly: a picture that grows needs another one in each frame.
    // Enlarged pictures have only a few sizes (kEnlargedScales), so these are made in any case.
    constexpr int kMinRequests = 4;
    // Must come before the reference is taken, since it erases entries from the same map.
    if (!requests_.contains(key)) DropOldRequests();
    SizeRequest& request = requests_[key];
    // A gap of a frame starts the count again. Requests in frames 10 to 13 reach 4 and start the
    // job; without one in frame 12, frame 13 counts as 1.
    request.times = request.last_frame + 1 >= cache_.FrameNumber() ? request.times + 1 : 1;
    request.last_frame = cache_.FrameNumber();
    if (request.job && request.job.IsDone()) {
        const Region region = cache_.Get(key, [&] { return Raster{request.job.Get()}; });
        // This ends the life of `request`, so the region is fetched before.
        requests_.erase(key);
        return {region, size};
    }
    if (!request.job && (is_larger || request.times >= kMinRequests))
        request.job = PaintQueue::Make(
            [pixels = picture.pixels, size, version] { return MakeRaster(pixels.Get(), size, version); },
            PaintQueue::Priority::Later);
    return {Place(KeyOf(picture, simple, version), bitmap, simple, version), simple};
}

// A soft picture needs only a small copy, which is scaled up smoothly. A large one would take more time and memory.
bool Rasters::IsSoft(const Sprite::Picture& picture) {
    const auto known = soft_.find(picture.id);
    return known != soft_.end() ? known->second : soft_[picture.id] = engine::IsSoft(picture.Pixels());
}

// Removes old requests. Otherwise, sizes that were made too late to be shown would stay here for ever.
void Rasters::DropOldRequests() {
    constexpr uint64_t kMaxRequestAge = 600;  // frames
    // The age is added on the left because subtracting it from an unsigned frame number would wrap
    // around in the first 600 frames.
    std::erase_if(requests_,
                  [&](const auto& entry) { return entry.second.last_frame + kMaxRequestAge < cache_.FrameNumber(); });
}

Region Rasters::Place(const PictureKey& key, const Bitmap& bitmap, SDL_Point size, Version version) {
    if (size.x == bitmap.width && size.y == bitmap.height && version == Version::Own) return cache_.Get(key, bitmap);
    return cache_.Get(key, [&] { return Raster{MakeRaster(bitmap, size, version)}; });
}

float Rasters::Presence(const Sprite::Picture& picture) {
    constexpr float kFadeIn = 24;  // frames
    if (patient) return 1;
    if (!picture.IsReady()) {
        late_[picture.id] = PaintQueue::Drawn();
        return 0;
    }
    if (late_.empty()) return 1;
    const auto late = late_.find(picture.id);
    if (late == late_.end()) return 1;
    // If the curtain opened in or after the last frame without the picture, nobody saw the gap.
    // Otherwise a picture last missing in frame 100 has 6 / 24 = 0.25 in frame 106, and its entry
    // goes in frame 124.
    const bool was_covered = late->second <= PaintQueue::CurtainOpenedAt();
    const float presence = was_covered ? 1 : float(PaintQueue::Drawn() - late->second) / kFadeIn;
    if (presence >= 1) late_.erase(late);
    return std::min(presence, 1.0f);
}

}  // namespace engine
