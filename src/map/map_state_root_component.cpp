/*
 * Preloads the bundles of the chapters up to the player's current one and hands them back on
 * unloading. LoadAsync() works through the chapters one at a time and fills LoadedMaps, which
 * Unload() empties unless KeepContentInMemory is set.
 */
#include "map/map_state_root_component.h"

#include "content/loader/data_loader.h"
#include "content/tables/chapters_data_table.h"
#include "data/records/user_data.h"
#include "data/rules/lookup.h"
#include "engine/base/log.h"

namespace game {

REGISTER(MapStateRootComponent)

engine::Async<void> MapStateRootComponent::LoadAsync(bool isPreloading) {
    // Setting KeepContentInMemory here also makes later calls return at once and turns Unload()
    // into a no-op.
    if (!isPreloading || KeepContentInMemory || IsLoading) co_return;
    KeepContentInMemory = IsLoading = true;
    const engine::Ref<MapStateRootComponent> self = this;
    const auto user = UtilityMethods::User();
    // With a current chapter of 2, PIDs 0 to 2 are tried; without a user, only 0.
    const int last = user ? *user->CurrentChapterIndex : 0;
    for (int pid = 0; self && pid <= last; ++pid) {
        const ChapterData* chapter = ChaptersDataTable::Instance()->GetValue(pid);
        if (!chapter || chapter->BundleName.empty()) continue;
        const std::string bundle = chapter->BundleName, scene = chapter->SceneName;
        auto loaded =
            co_await BundleLoader::Instance()->LoadAssetBundleAsync(bundle, AssetBundleLoadType::Cached, scene);
        // The component can vanish during the wait, so a bundle that arrives too late is returned
        // instead of stored.
        if (!loaded)
            engine::LogError("MapPrefabPaths load is null: " + bundle);
        else if (self)
            LoadedMaps[scene] = std::move(loaded);
        else
            DataLoader::ReturnAsset(scene, true, true, false);
    }
    if (self) IsLoading = false;
}

void MapStateRootComponent::Unload() {
    if (KeepContentInMemory) return;
    for (const auto& [scene, bundle] : LoadedMaps)
        if (bundle) DataLoader::ReturnAsset(scene, true, true, false);
    LoadedMaps.Clear();
}

}  // namespace game
