/*
 * Loads scenes, optionally from a bundle, and hands assets back to the bundle loader. A bundle is
 * requested under the scene's name, so ReturnAsset needs that same name to release it.
 */
#include "content/loader/data_loader.h"

#include "engine/core/scene.h"

namespace game {

SYSTEM(DataLoader)

engine::Async<engine::Scene*> DataLoader::LoadSceneAsync(std::string sceneName, std::string assetBundleName,
                                                         AssetBundleLoadType loadType) {
    if (!assetBundleName.empty())
        co_await BundleLoader::Instance()->LoadAssetBundleAsync(assetBundleName, loadType, sceneName);
    try {
        co_return co_await engine::Scene::Load(sceneName);
    } catch (...) {
        // The caller gets no scene to release, so the bundle's reference is given back here.
        ReturnAsset(sceneName, true, true, false);
        throw;
    }
}

void DataLoader::ReturnAsset(const std::string& path, bool unload, bool destroyLoadedObjects, bool forceUnload) {
    if (!BundleLoader::IsNull())
        BundleLoader::Instance()->DeregisterReferencedAssetEx(path, unload, destroyLoadedObjects, forceUnload);
}

}  // namespace game
