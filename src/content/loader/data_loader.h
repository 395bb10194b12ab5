#pragma once
// Loads everything that the game downloads: data files, and assets in bundles.

#include "content/bundles/bundle_loader.h"
#include "content/loader/data_loader_base.h"
#include "engine/audio/sound_table.h"
#include "engine/scene/atlas.h"
#include "engine/scene/template.h"

namespace game {

// How code holds an asset of each kind. A template is an inactive object that is meant to be copied.
template <class T>
struct AssetOf {
    using Type = std::shared_ptr<T>;
    static Type From(std::shared_ptr<T> asset) { return asset; }
};
template <>
struct AssetOf<engine::Object> {
    using Type = engine::Ref<engine::Object>;
    static Type From(const std::shared_ptr<engine::Object>& asset) { return asset.get(); }
};
template <class T>
using Asset = typename AssetOf<T>::Type;

template <class T>
using SubAsset = std::conditional_t<std::derived_from<T, engine::Component>, engine::Ref<T>, T>;

class DataLoader final : public DataLoaderBase {
public:
    // Loads an asset from a bundle, or from the package if there is no such bundle. Returns null if it doesn't exist,
    // or with ForceLocal, if the bundle would have to be downloaded. Release the asset with ReturnAsset(path).
    template <class T>
    static engine::Async<Asset<T>> LoadAsync(std::string path, std::string assetBundleName,
                                             AssetBundleLoadType loadType) {
        if (engine::Loop::IsQuitting()) co_return nullptr;
        if (!BundleLoader::Instance()->Knows(assetBundleName)) {
            co_await engine::NextFrame();
            co_return FromPackage<T>(path);
        }
        const std::shared_ptr<engine::Bundle> bundle =
            co_await BundleLoader::Instance()->LoadAssetBundleAsync(assetBundleName, loadType, path);
        if (!bundle) co_return nullptr;
        const std::shared_ptr<T> asset = co_await bundle->Load<T>(path);
        if (asset)
            BundleLoader::Instance()->KeepAsset(assetBundleName, asset);
        else
            ReturnAsset(path, true, true, false);
        co_return AssetOf<T>::From(asset);
    }

    // Returns the first part of a kind in an asset: a sprite of an atlas, a component of a template. `subAssetPath` has
    // no effect. To release the part, pass the path of the asset to ReturnAsset.
    template <class Main, class Sub>
    static engine::Async<SubAsset<Sub>> LoadAsyncSubAssets(std::string mainAssetPath, std::string subAssetPath,
                                                           std::string assetBundleName, AssetBundleLoadType loadType) {
        const Asset<Main> asset = co_await LoadAsync<Main>(mainAssetPath, assetBundleName, loadType);
        co_return asset ? FirstIn<Sub>(*asset) : SubAsset<Sub>();
    }

    // Returns all assets of a kind in a bundle. Release them with the name of the bundle.
    template <class T>
    static engine::Async<std::vector<Asset<T>>> LoadAsyncAllAssets(std::string assetBundleName,
                                                                   AssetBundleLoadType loadType) {
        std::vector<Asset<T>> assets;
        const std::shared_ptr<engine::Bundle> bundle =
            co_await BundleLoader::Instance()->LoadAssetBundleAsync(assetBundleName, loadType, assetBundleName);
        if (!bundle) co_return assets;
        for (const std::string& name : bundle->Names<T>()) {
            const std::shared_ptr<T> asset = co_await bundle->Load<T>(name);
            if (!asset) continue;  // damaged; the log names it
            BundleLoader::Instance()->KeepAsset(assetBundleName, asset);
            assets.push_back(AssetOf<T>::From(asset));
        }
        co_return assets;
    }

    // Loads a scene in addition to those that are already loaded. Release its bundle with the name of the scene.
    static engine::Async<engine::Scene*> LoadSceneAsync(std::string sceneName, std::string assetBundleName,
                                                        AssetBundleLoadType loadType);

    // Releases an asset. For the options see BundleLoader::DeregisterReferencedAssetEx.
    static void ReturnAsset(const std::string& path, bool unload, bool destroyLoadedObjects, bool forceUnload);

    DESCRIBE(DataLoader, base(DataLoaderBase))

private:
    template <std::same_as<engine::Sprite>>
    static engine::Sprite FirstIn(const engine::SpriteAtlas& atlas) {
        const std::vector<std::string> names = atlas.SpriteNames();
        return names.empty() ? engine::Sprite() : atlas.Get(names.front());
    }
    template <std::derived_from<engine::Component> T>
    static engine::Ref<T> FirstIn(const engine::Object& original) {
        const std::vector<T*> found = original.GetAllInChildren<T>(true);
        return found.empty() ? nullptr : found.front();
    }

    template <class T>
    static Asset<T> FromPackage(const std::string& path) {
        if constexpr (std::is_same_v<T, engine::Object>) {
            return engine::Template::Exists(path) ? engine::Template::Load(path) : nullptr;
        } else if constexpr (std::is_same_v<T, engine::SoundClip>) {
            return engine::FindSound(path);
        } else {
            const engine::Bundle::Kind& kind = engine::AssetKind<T>::Info();
            const std::string file = std::string(kind.folder) + path + std::string(kind.ending);
            return engine::Package().Exists(file) ? std::static_pointer_cast<T>(kind.load(engine::Package(), path))
                                                  : nullptr;
        }
    }
};

}  // namespace game
