#pragma once
// The size in which a picture lies ready on a texture. What stands still gets exactly the size it is shown at, and is
// copied from then on; what grows or breathes takes the nearest of a few sizes.
//
// In a window nothing waits for a picture: what takes long is made in the workshop, and until it comes the picture is
// shown from a size that is there. Off screen, where one picture is all there is, it is right at once.

#include <unordered_map>

#include "engine/draw/sprite.h"
#include "engine/draw/texture_cache.h"

namespace engine {

struct Rastered {
    Region region;  // none: not ready yet
    SDL_Point size{};
};

class Rasters {
public:
    explicit Rasters(TextureCache& cache) : cache_(cache) {}

    bool patient = true;  // waits for what isn't ready

    enum class Version : uint64_t { Own, Silhouette };
    enum class Fit {
        Exact,   // it stands still
        Near,    // it moves: at least as large, where there are that many pixels
        Halved,  // its own size, or halved as often as it fits
    };
    Rastered Get(const Sprite::Picture& picture, float width, float height, Fit fit, Version version = Version::Own);

    // How far a picture has come: one that wasn't ready in time doesn't appear at once, but fades in.
    float Presence(const Sprite::Picture& picture);

private:
    struct Wish {
        int times = 0;         // how many pictures in a row had use for it
        uint64_t picture = 0;  // the last one
        Workshop::Order order;
    };

    bool IsSoft(const Sprite::Picture& picture);
    void ForgetOldWishes();
    Region Place(const PictureKey& key, const Bitmap& bitmap, SDL_Point size, Version version);

    TextureCache& cache_;
    std::unordered_map<PictureKey, Wish, PictureKey::Hash> wishes_;
    std::unordered_map<uint64_t, bool> soft_;      // pictures by id, of those that move or were wanted larger
    std::unordered_map<uint64_t, uint64_t> late_;  // pictures by id: when each was missing last
};

}  // namespace engine
