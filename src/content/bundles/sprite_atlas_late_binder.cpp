/*
 * Counts the users of each atlas in one map, and loads an atlas for the first user while later
 * ones share that load. ForceLoadAtlasAsync() creates the entry, Load() fills it or removes it,
 * and ForceUnloadAtlas() gives the atlas back after the last user.
 */
#include "content/bundles/sprite_atlas_late_binder.h"

#include "content/loader/data_loader.h"
#include "engine/base/text.h"

namespace game {

SYSTEM(SpriteAtlasLateBinder)

engine::Async<void> SpriteAtlasLateBinder::ForceLoadAtlasAsync(std::string spriteAtlasName) {
    if (Entry* known = atlases_.Find(spriteAtlasName)) {
        ++known->users;
        // Also reached while the atlas is loading, even if its users had dropped to 0: the running
        // load then keeps it.
        return known->arrival;
    }
    // The entry must exist before Load() starts, because Load() looks for it at its end.
    atlases_[spriteAtlasName].users = 1;
    const engine::Async<void> arrival = Load(spriteAtlasName);
    // Looked up again, since Load() removes the entry if it fails.
    if (Entry* entry = atlases_.Find(spriteAtlasName)) entry->arrival = arrival;
    return arrival;
}

engine::Async<void> SpriteAtlasLateBinder::Load(std::string name) {
    const engine::Ref<SpriteAtlasLateBinder> self = this;
    co_await engine::Until([] { return !BundleLoader::IsNull() && BundleLoader::Instance()->Initialised; });
    std::shared_ptr<engine::SpriteAtlas> atlas = co_await DataLoader::LoadAsync<engine::SpriteAtlas>(
        name, StandardiseBundleName(name), AssetBundleLoadType::Cached);
    // During the waits the entry may have been removed, so it is only looked up now.
    Entry* entry = self ? self->atlases_.Find(name) : nullptr;
    if (entry && atlas && entry->users > 0) {
        entry->atlas = std::move(atlas);
        co_return;
    }
    // The atlas couldn't be loaded, or has lost all its users in the meantime.
    if (entry) self->atlases_.Remove(name);
    if (atlas) DataLoader::ReturnAsset(name, true, true, false);
}

// Going from 2 users to 1 only lowers the count; going from 1 to 0 returns a loaded atlas. The
// count never falls below 0.
void SpriteAtlasLateBinder::ForceUnloadAtlas(const std::string& spriteAtlasName) {
    Entry* entry = atlases_.Find(spriteAtlasName);
    // If the atlas is still loading, Load() checks for users at its end.
    if (!entry || entry->users == 0 || --entry->users > 0 || !entry->atlas) return;
    atlases_.Remove(spriteAtlasName);
    DataLoader::ReturnAsset(spriteAtlasName, true, true, false);
}

void SpriteAtlasLateBinder::CleanUp() {
    // Emptying the map also settles loads that are still running: they find no entry and return
    // their atlas themselves.
    const auto atlases = std::exchange(atlases_, {});
    for (const auto& [name, entry] : atlases)
        if (entry.atlas) DataLoader::ReturnAsset(name, true, true, true);
}

std::shared_ptr<engine::SpriteAtlas> SpriteAtlasLateBinder::GetAtlas(const std::string& atlasName) const {
    const Entry* entry = atlases_.Find(atlasName);
    return entry ? entry->atlas : nullptr;
}

int SpriteAtlasLateBinder::RefCount(const std::string& atlasName) const {
    const Entry* entry = atlases_.Find(atlasName);
    return entry ? entry->users : 0;
}

std::string SpriteAtlasLateBinder::StandardiseBundleName(const std::string& spriteAtlasName) {
    const std::string name = engine::ToLower(spriteAtlasName);
    // "Icons" becomes "icons_atlas", and "Icons_Atlas" becomes "icons_atlas" too, since the suffix
    // is tested in lower case.
    return name.ends_with("_atlas") ? name : name + "_atlas";
}

}  // namespace game
