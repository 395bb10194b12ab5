#pragma once
// Bundles: assets that travel as one, and are there only while somebody needs them. Game code asks the DataLoader for
// an asset; this knows the bundles, loads each once with all that it needs itself, and lets it go again.
//
// Whoever loads a bundle gives a name, usually that of the asset or scene that he takes from it, and later releases
// that name. A bundle stays as long as it has such a holder, or another one needs it.

#include <functional>
#include <set>

#include "content/bundles/bundle_cache.h"
#include "core/base/singleton.h"
#include "engine/base/ordered_map.h"

namespace game {

// Where a bundle may come from. Cached: this machine, else the server. ForceLocal: only this machine. ForceRemote: only
// the server.
DESCRIBED_ENUM(AssetBundleLoadType, Cached, ForceLocal, ForceRemote)

class BundleLoader final : public MonoSingleton<BundleLoader> {
public:
    bool Initialised = false;                                              // the lists of bundles are read
    engine::OrderedMap<std::string, AssetBundleInfo> AssetBundleMetaData;  // by name

    engine::Async<void> Initialise();

    // Names are the same in any case, and with or without "_bundle" at the end.
    bool Knows(const std::string& bundleName) const;

    // Null when there is no such bundle, or it can't be had. All who ask for one get the same.
    engine::Async<std::shared_ptr<engine::Bundle>> LoadAssetBundleAsync(std::string assetBundleName,
                                                                        AssetBundleLoadType loadType,
                                                                        std::string referenceName);
    // What was taken from a bundle stays until the bundle goes. Does nothing when it has gone already.
    void KeepAsset(const std::string& bundleName, std::shared_ptr<void> asset);

    // Takes the name from all bundles, once: another one who holds the same asset keeps it. With `unload` those go that
    // have no other, and whatever only they held; with `forceUnload` even what has. With `destroyLoadedObjects` their
    // templates read as missing from then on; else they stay until the game starts afresh.
    void DeregisterReferencedAssetEx(const std::string& assetName, bool unload, bool destroyLoadedObjects,
                                     bool forceUnload);

    // Downloads bundles that will be needed soon, and what they need. Tells how many of them are done, and how many of
    // the downloads for the next one.
    using Progress = std::function<void(int done, int total, int downloaded, int downloads)>;
    engine::Async<void> CacheBundlesAsync(std::vector<std::string> bundles, Progress progress);

    DESCRIBE(BundleLoader)

private:
    // One that is loading or loaded.
    struct BundleWrapper {
        std::shared_ptr<engine::Bundle> Bundle;  // null while it is loading
        std::set<std::shared_ptr<void>> assets;
        std::multiset<std::string> ReferencedAssets;  // its holders; who loads twice returns twice
        engine::Signal BundleLoadedWaitHandle;        // set when the load has ended, however it did
        bool is_asking = false;                       // for the bundles that it needs
    };

    engine::Async<std::shared_ptr<engine::Bundle>> Load(std::string name, AssetBundleLoadType loadType,
                                                        std::string holder, std::string needed_by);
    engine::Async<void> LoadDependencies(AssetBundleInfo info, AssetBundleLoadType loadType);
    engine::Async<std::shared_ptr<engine::Bundle>> Fetch(AssetBundleInfo info, AssetBundleLoadType loadType);
    engine::Async<void> LoadAhead(std::string name, std::string needed_by);
    void Unload(const std::set<std::string>& released, bool destroyLoadedObjects, bool forceUnload);

    // The bundle itself and all that it needs, each once.
    std::vector<const AssetBundleInfo*> FetchAllDependencyInfo(const std::string& name) const;

    engine::OrderedMap<std::string, std::shared_ptr<BundleWrapper>> LoadedBundles;
    engine::OrderedMap<std::string, engine::Signal> PrioBundlesCaching;  // by hash: set when that download has ended
    std::set<std::shared_ptr<void>> left_;  // assets of bundles that have gone without them
};

}  // namespace game
