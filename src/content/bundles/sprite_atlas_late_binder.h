#pragma once
// Loads collections of small pictures by name, and keeps each as long as somebody uses it. Pictures that are shown
// before their atlas is there fill in when it arrives.

#include <string>

#include "core/base/singleton.h"
#include "engine/base/ordered_map.h"
#include "engine/scene/atlas.h"

namespace game {

class SpriteAtlasLateBinder final : public MonoSingleton<SpriteAtlasLateBinder> {
public:
    // Every call counts one user, from the call on, and is over when the atlas is there or could not be had.
    engine::Async<void> ForceLoadAtlasAsync(std::string spriteAtlasName);
    // One user less. After the last one the atlas goes.
    void ForceUnloadAtlas(const std::string& spriteAtlasName);
    void CleanUp();  // whoever uses them

    std::shared_ptr<engine::SpriteAtlas> GetAtlas(const std::string& atlasName) const;  // null until it is there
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
