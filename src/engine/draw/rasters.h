#pragma once
// Chooses the size in which a picture is put on a texture. A picture whose edges lie on whole pixels gets exactly the
// size at which it is shown, and is only copied from then on. One that is rotated, stretched, enlarged or drawn between
// pixels (see Paint) gets one of a few sizes.
//
// In a window, a size that takes long to make is made in the paint queue, and until then the picture is drawn in a size
// that is quick to make. Off screen, where a single frame may be all that is drawn, the right size is made at once.

#include <unordered_map>

#include "engine/draw/sprite.h"
#include "engine/draw/texture_cache.h"

namespace engine {

struct Rastered {
    Region region;  // without a texture: the picture is empty
    SDL_Point size{};
};

class Rasters {
public:
    explicit Rasters(TextureCache& cache) : cache_(cache) {}

    bool patient = true;  // waits for pictures that aren't ready; false in a window

    enum class Version : uint64_t { Own, Silhouette };
    enum class Fit {
        Exact,   // for pictures on whole pixels
        Near,    // for rotated pictures and those between pixels: one of a few sizes, usually no smaller than shown
        Halved,  // the picture's own size, halved as often as that is still large enough
    };
    Rastered Get(const Sprite::Picture& picture, float width, float height, Fit fit, Version version = Version::Own);

    // Returns the opacity of a picture, from 0 to 1. One that was missing in earlier frames fades in, unless a curtain
    // covered it then.
    float Presence(const Sprite::Picture& picture);

private:
    struct SizeRequest {
        int times = 0;            // how often this size was needed in consecutive frames
        uint64_t last_frame = 0;  // the last frame that needed this size
        PaintQueue::Job job;
    };

    bool IsSoft(const Sprite::Picture& picture);
    void DropOldRequests();
    Region Place(const PictureKey& key, const Bitmap& bitmap, SDL_Point size, Version version);

    TextureCache& cache_;
    std::unordered_map<PictureKey, SizeRequest, PictureKey::Hash> requests_;
    std::unordered_map<uint64_t, bool> soft_;      // by picture id: cached results of IsSoft()
    std::unordered_map<uint64_t, uint64_t> late_;  // by picture id: the last frame in which the picture was missing
};

}  // namespace engine
