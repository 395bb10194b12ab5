#pragma once
// Loads sprite atlases by name, and keeps each one loaded while it has users. Sprites that are shown before their atlas
// is loaded appear when it arrives.

#include <string>

#include "core/base/singleton.h"
#include "engine/base/ordered_map.h"
#include "engine/scene/atlas.h"

namespace game {

class SpriteAtlasLateBinder final : public MonoSingleton<SpriteAtlasLateBinder> {
public:
    // Adds a user at once. Completes when the atlas is loaded, or has failed to load.
    engine::Async<void> ForceLoadAtlasAsync(std::string spriteAtlasName);
    // Removes a user. When there are none left, the atlas is unloaded.
    void ForceUnloadAtlas(const std::string& spriteAtlasName);
    void CleanUp();  // unloads all atlases, even those in use

    std::shared_ptr<engine::SpriteAtlas> GetAtlas(const std::string& atlasName) const;  // null until it is loaded
    bool AtlasLoaded(const std::string& atlasName) const { return GetAtlas(atlasName) != nullptr; }
    int RefCount(const std::string& atlasName) const;
    static std::string StandardiseBundleName(const std::string& spriteAtlasName);

    DESCRIBE(SpriteAtlasLateBinder)

private:
    struct Entry {
        int users = 0;
        std::shared_ptr<engine::SpriteAtlas> atlas;
        engine::Async<void> arrival;
    };
    engine::Async<void> Load(std::string name);

    engine::OrderedMap<std::string, Entry> atlases_;
};

}  // namespace game
