#pragma once
// Loads collections of small pictures by name, and keeps each as long as somebody uses it.

#include <string>

#include "core/base/singleton.h"
#include "engine/base/ordered_map.h"

namespace game {

struct SpriteAtlas;

class SpriteAtlasLateBinder final : public MonoSingleton<SpriteAtlasLateBinder> {
public:
    // Every call counts one user, from the call on, and is over when the atlas is there or could not be had.
    engine::Async<void> ForceLoadAtlasAsync(std::string spriteAtlasName);
    // One user less. After the last one the atlas goes.
    void ForceUnloadAtlas(const std::string& spriteAtlasName);
    void CleanUp();  // whoever uses them

    static std::string StandardiseBundleName(const std::string& spriteAtlasName);
    bool AtlasLoaded(const std::string& atlasName) const;
    int RefCount(const std::string& atlasName) const;

    DESCRIBE(SpriteAtlasLateBinder)

private:
    struct Entry {
        int users = 0;
        std::shared_ptr<SpriteAtlas> atlas;
        engine::Async<void> arrival;
    };
    engine::Async<void> Load(std::string name);

    engine::OrderedMap<std::string, Entry> atlases_;
};

}  // namespace game
