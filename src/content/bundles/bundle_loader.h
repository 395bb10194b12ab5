#pragma once
// Bundles are assets that are downloaded together, and loaded only while they are needed. Game code asks the DataLoader
// for an asset; this class finds the bundle, loads it once together with its dependencies, and unloads it again.
//
// A caller that loads a bundle passes a reference name, usually that of the asset or scene it wants, and later releases
// that name. A bundle stays loaded while it has such references, or another loaded bundle depends on it, unless it is
// forced out.

#include <functional>
#include <set>

#include "content/bundles/bundle_cache.h"
#include "core/base/singleton.h"
#include "engine/base/ordered_map.h"

namespace game {

// Where a bundle comes from if it isn't loaded yet. Cached: this machine, else the server. ForceLocal: only this
// machine. ForceRemote: only the server.
DESCRIBED_ENUM(AssetBundleLoadType, Cached, ForceLocal, ForceRemote)

class BundleLoader final : public MonoSingleton<BundleLoader> {
public:
    bool Initialised = false;                                              // the lists of bundles are read
    engine::OrderedMap<std::string, AssetBundleInfo> AssetBundleMetaData;  // by name

    engine::Async<void> Initialise();

    // These functions ignore the case of bundle names, which may lack the "_bundle" at the end.
    bool Knows(const std::string& bundleName) const;

    // Returns null if there is no such bundle, if ForceLocal doesn't find it, or if it is released while it loads. If
    // it can't be downloaded, the game ends, and this never completes. All callers share one instance.
    engine::Async<std::shared_ptr<engine::Bundle>> LoadAssetBundleAsync(std::string assetBundleName,
                                                                        AssetBundleLoadType loadType,
                                                                        std::string referenceName);
    // Keeps an asset of the bundle in memory until the bundle is unloaded. Does nothing if that has already happened.
    void KeepAsset(const std::string& bundleName, std::shared_ptr<void> asset);

    // Removes one reference with this name from each bundle that has any. `unload` then unloads those of these bundles
    // and of their dependencies that nothing needs any more; with `forceUnload` it unloads all of them.
    // `destroyLoadedObjects` destroys the templates of the unloaded bundles, and references to them read null.
    // Otherwise the loaded assets of these bundles stay in memory until the next reload.
    void DeregisterReferencedAssetEx(const std::string& assetName, bool unload, bool destroyLoadedObjects,
                                     bool forceUnload);

    // Downloads bundles that will be needed soon, with their dependencies. Reports how many of the bundles are done,
    // and how many downloads of the current one.
    using Progress = std::function<void(int done, int total, int downloaded, int downloads)>;
    engine::Async<void> CacheBundlesAsync(std::vector<std::string> bundles, Progress progress);

    DESCRIBE(BundleLoader)

private:
    // A bundle that is loading or loaded.
    struct BundleWrapper {
        std::shared_ptr<engine::Bundle> Bundle;  // null while it is loading
        std::set<std::shared_ptr<void>> assets;
        std::multiset<std::string> ReferencedAssets;  // reference names, once for each load
        engine::Signal BundleLoadedWaitHandle;        // set when loading has ended, even if it failed
        bool is_asking = false;                       // its dependencies are being requested
    };

    engine::Async<std::shared_ptr<engine::Bundle>> Load(std::string name, AssetBundleLoadType loadType,
                                                        std::string holder, std::string needed_by);
    engine::Async<void> LoadDependencies(AssetBundleInfo info, AssetBundleLoadType loadType);
    engine::Async<std::shared_ptr<engine::Bundle>> Fetch(AssetBundleInfo info, AssetBundleLoadType loadType);
    engine::Async<void> LoadAhead(std::string name, std::string needed_by);
    void Unload(const std::set<std::string>& released, bool destroyLoadedObjects, bool forceUnload);

    // Returns the bundle itself and all its direct and indirect dependencies, each once.
    std::vector<const AssetBundleInfo*> FetchAllDependencyInfo(const std::string& name) const;

    engine::OrderedMap<std::string, std::shared_ptr<BundleWrapper>> LoadedBundles;
    engine::OrderedMap<std::string, engine::Signal> PrioBundlesCaching;  // by hash: set when that download has ended
    std::set<std::shared_ptr<void>> left_;  // assets that stay although their bundle was unloaded
};

}  // namespace game
