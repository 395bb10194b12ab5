#pragma once
// The gate through which everything comes that the game downloads: data files, and assets in their bundles.

#include <memory>
#include <string>

#include "content/loader/data_loader_base.h"
#include "engine/base/not_built.h"
#include "engine/scene/template.h"

namespace game {

// A collection of pictures that comes as one. Ours are drawn when they are shown, so it is only a name.
struct SpriteAtlas {};

// How code holds an asset of a kind. A template is an object that sleeps, to be copied.
template <class T>
struct AssetOf {
    using Type = std::shared_ptr<T>;
};
template <>
struct AssetOf<engine::Object> {
    using Type = engine::Ref<engine::Object>;
};
template <class T>
using Asset = typename AssetOf<T>::Type;

DESCRIBED_ENUM(AssetBundleLoadType, Cached, ForceLocal, ForceRemote)

class DataLoader final : public DataLoaderBase {
public:
    // An asset of a bundle, which is kept as long as somebody holds the asset; null when there is none.
    template <class T>
    static engine::Async<Asset<T>> LoadAsync(std::string path, std::string assetBundleName,
                                             AssetBundleLoadType loadType) {
        co_await engine::NextFrame();
        if constexpr (std::is_same_v<T, engine::Object>) {
            co_return engine::Template::Exists(path) ? engine::Template::Load(path) : nullptr;
        } else if constexpr (std::is_same_v<T, SpriteAtlas>) {
            co_return std::make_shared<SpriteAtlas>();
        } else {
            NOT_BUILT("bundles of anything but templates");
            co_return nullptr;
        }
    }
    // Whoever has loaded an asset gives it back by its path.
    static void ReturnAsset(const std::string& path, bool unload, bool destroyLoadedObjects, bool forceUnload) {}

    DESCRIBE(DataLoader, base(DataLoaderBase))
};

}  // namespace game
