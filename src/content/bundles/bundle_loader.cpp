/*
 * Finds asset bundles by name, loads each one once together with its dependencies, and unloads
 * those that nothing needs any more. Initialise has to run first, since every lookup goes through
 * AssetBundleMetaData. A load passes through Load, which requests the dependencies and then calls
 * Fetch: this tries the cache, then the package, then the server. Concurrent callers share one
 * BundleWrapper in LoadedBundles, entered before the first wait and signalled when loading ends.
 * Releasing a name takes it out of the wrappers, and Unload then works out from the dependencies
 * which bundles may go. Preloading only fills the cache, and makes Fetch wait for a download that
 * is under way.
 */
#include "content/bundles/bundle_loader.h"

#include <algorithm>
#include <ranges>

#include "content/loader/data_loader.h"
#include "content/util/extension_methods.h"
#include "engine/base/contains.h"
#include "engine/base/log.h"
#include "engine/base/text.h"
#include "engine/scene/atlas.h"
#include "online/exponential_fall_off.h"
#include "online/server_connector.h"

namespace game {

SYSTEM(BundleLoader)

namespace {

using engine::Async;
using BundlePtr = std::shared_ptr<engine::Bundle>;
using BundleList = SerialisableDataList<AssetBundleInfo>;

constexpr int kMaxAttempts = 5;
constexpr float kSaveRetryInterval = 2;  // seconds, for example on a full disk

// Lowers the case before it looks for the ending, so "Forest", "forest_bundle" and "Forest_Bundle"
// all become "forest_bundle", the form used as key in both maps by name.
std::string FullName(const std::string& bundle) {
    const std::string name = engine::ToLower(bundle);
    return name.ends_with("_bundle") ? name : name + "_bundle";
}

Async<std::shared_ptr<BundleList>> ReadList(const std::string& file) {
    return DataLoader::Instance()->StreamJsonDataAsync<BundleList>("config/bundles/android/" + file);
}

// Returns whether the server has newer content by now, and so perhaps another list of bundles; false if its list of
// files is damaged.
Async<bool> IsListOld() {
    try {
        co_return co_await DataLoader::Instance()->LookForNewData();
    } catch (const std::exception& error) {
        engine::LogWarning(error.what());
        co_return false;
    }
}

// Downloads a bundle into the cache. The game can't continue without it: after the last attempt the player sees an
// error message, and this never completes.
Async<void> Download(AssetBundleInfo info) {
    const RetryOptions how{.errorType = ErrorType::AssetBundleLoadFailed,
                           .additionalError = info.Name,
                           .callingFunctionName = info.Name,
                           .maxAttempts = kMaxAttempts};
    const std::string address = DataLoader::Address("bundles/android/" + info.NameHash);
    const int most = fall_off::AttemptsAt(address, kMaxAttempts);
    for (int attempt = 1; attempt <= most; ++attempt) {
        const std::string file =
            co_await WebRequestExponentialFallOff(ExtensionMethods::URLAntiCacheRandomizer(address), how);
        // Keep returns false only if the hash differs. True doesn't mean that the file was
        // written, so Has() decides below.
        if (bundle_cache::Keep(info, file)) {
            // The player has been told why nothing can be saved. Retry until they have solved the problem.
            while (!bundle_cache::Has(info) && engine::IsUnsaved()) {
                co_await engine::RealSeconds(kSaveRetryInterval);
                bundle_cache::Keep(info, file);
            }
            if (bundle_cache::Has(info)) co_return;
            // The file was right but couldn't be stored, and the player hasn't been told of a
            // saving problem. Another download wouldn't change that, so go straight to giving up.
            break;
        }
        engine::LogWarning(info.Name + " doesn't match its hash in the list of bundles");
        // A mismatch can also mean that the server has moved on to newer bundles while this run
        // still uses the old list. Then no further attempt could match.
        if (co_await IsListOld()) {
            ServerConnector::NewDataAvailable();
            co_await Async<void>();  // never completes: the player has to start the game again
        }
        co_await fall_off::PauseAfter(attempt);
    }
    for (;;) co_await fall_off::GiveUp(how);
}

// Works on a vector of infos as well as on the values of a map. The result points into that
// container, so it is only valid until the container changes.
const AssetBundleInfo* FindByFile(const auto& infos, const std::string& name_hash) {
    const auto info = std::ranges::find(infos, name_hash, &AssetBundleInfo::NameHash);
    return info == std::ranges::end(infos) ? nullptr : &*info;
}

// Only logs, and reports a mutual pair twice, once from each side. Loading copes with such pairs
// through is_asking.
void DetectCyclicalDependencies(const std::vector<AssetBundleInfo>& infos) {
    for (const AssetBundleInfo& info : infos) {
        for (const std::string& needed : info.Dependencies) {
            const AssetBundleInfo* other = FindByFile(infos, needed);
            if (other && engine::Contains(other->Dependencies, info.NameHash))
                engine::LogError("Cyclical ref detected: " + info.Name + " : " + other->Name);
        }
    }
}

}  // namespace

// ---- The lists ----

Async<void> BundleLoader::Initialise() {
    const std::shared_ptr<BundleList> all = co_await ReadList("assetbundle_info.json");
    AssetBundleMetaData.Clear();
    for (const AssetBundleInfo& info : all->DataList) AssetBundleMetaData[info.Name] = info;
    bundle_cache::RemoveUnused();

    // The merged list serves only the check for cycles: where both lists have a name, the internal
    // entry is the one checked. Entries found only in the internal list don't get into
    // AssetBundleMetaData, so they can't be loaded by name.
    std::vector<AssetBundleInfo> infos = (co_await ReadList("internal_assetbundle_info.json"))->DataList;
    for (const AssetBundleInfo& info : all->DataList)
        if (!engine::Contains(infos, info.Name, &AssetBundleInfo::Name)) infos.push_back(info);
    DetectCyclicalDependencies(infos);
    Initialised = true;
}

bool BundleLoader::Knows(const std::string& bundleName) const {
    return AssetBundleMetaData.Contains(FullName(bundleName));
}

// Walks the dependencies depth first and needs the full name. Gives an empty list for an unknown
// name, and skips dependencies that aren't in the list.
std::vector<const AssetBundleInfo*> BundleLoader::FetchAllDependencyInfo(const std::string& name) const {
    std::vector<const AssetBundleInfo*> found;
    const auto add = [&](const auto& add, const AssetBundleInfo* info) -> void {
        // Comparing pointers is enough, as they all point into AssetBundleMetaData. This check
        // also ends the recursion when bundles depend on each other.
        if (!info || engine::Contains(found, info)) return;
        found.push_back(info);
        for (const std::string& needed : info->Dependencies)
            add(add, FindByFile(std::views::values(AssetBundleMetaData), needed));
    };
    add(add, AssetBundleMetaData.Find(name));
    return found;
}

// ---- Loading ----

Async<BundlePtr> BundleLoader::LoadAssetBundleAsync(std::string assetBundleName, AssetBundleLoadType loadType,
                                                    std::string referenceName) {
    return Load(FullName(assetBundleName), loadType, std::move(referenceName), "");
}

Async<BundlePtr> BundleLoader::Load(std::string name, AssetBundleLoadType loadType, std::string holder,
                                    std::string needed_by) {
    const AssetBundleInfo* known = AssetBundleMetaData.Find(name);
    if (!known) co_return nullptr;
    // A copy, because the map may be filled anew while this coroutine waits.
    const AssetBundleInfo info = *known;

    const auto* present = LoadedBundles.Find(name);
    const std::shared_ptr<BundleWrapper> wrapper = present ? *present : std::make_shared<BundleWrapper>();
    // Registered before the first wait, so that a release during loading finds the name. Two loads
    // with the same name add two entries and need two releases.
    if (!holder.empty()) wrapper->ReferencedAssets.insert(holder);
    if (present) {
        // If two bundles depend on each other, only one of them waits. Otherwise both would wait forever.
        if (needed_by.empty() || !wrapper->is_asking) co_await wrapper->BundleLoadedWaitHandle;
        co_return wrapper->Bundle;
    }
    // Entered before anything is awaited. A second caller then finds the wrapper and waits for it,
    // rather than loading the bundle again.
    LoadedBundles[name] = wrapper;

    // Set only while the dependencies are being requested, which happens without a wait in
    // between. A nested Load that finds it set was therefore reached from this very bundle, and
    // must not wait for it.
    wrapper->is_asking = true;
    const Async<void> dependencies = LoadDependencies(info, loadType);
    wrapper->is_asking = false;
    co_await dependencies;

    BundlePtr bundle = co_await Fetch(info, loadType);
    present = LoadedBundles.Find(name);
    // Comparing the wrapper matters too: the bundle may have been released and then requested
    // again, and the entry under this name then belongs to another load.
    const bool is_wanted = present && *present == wrapper;  // it may have been released while it loaded
    if (is_wanted && bundle) {
        // Has to come before LoadAhead, which takes the bundle from the wrapper.
        wrapper->Bundle = bundle;
        if (!needed_by.empty()) co_await LoadAhead(name, needed_by);
    } else if (is_wanted) {
        // A caller that only wants a local copy will ask the server next, so this isn't an error.
        const bool asks_only = loadType == AssetBundleLoadType::ForceLocal;
        engine::Log(asks_only ? engine::LogLevel::Debug : engine::LogLevel::Error, "Engine",
                    "Failed to load asset bundle: " + name + ", " + info.NameHash);
        // Removed first, so that this entry and its references no longer count as a reason to keep
        // the dependencies.
        LoadedBundles.Remove(name);
        Unload({name}, true, false);  // releases its dependencies
    }
    // Set on failure and after a release as well, or the other callers would wait forever. They
    // then get null.
    wrapper->BundleLoadedWaitHandle.Set();
    co_return wrapper->Bundle;
}

// Starts loading all dependencies before it waits for any of them.
Async<void> BundleLoader::LoadDependencies(AssetBundleInfo info, AssetBundleLoadType loadType) {
    std::vector<Async<BundlePtr>> dependencies;
    for (const std::string& needed : info.Dependencies)
        if (const AssetBundleInfo* other = FindByFile(std::views::values(AssetBundleMetaData), needed))
            dependencies.push_back(Load(other->Name, loadType, "", info.Name));
    co_await engine::All(dependencies);
}

Async<BundlePtr> BundleLoader::Fetch(AssetBundleInfo info, AssetBundleLoadType loadType) {
    if (loadType == AssetBundleLoadType::ForceRemote) {
        // Keep leaves a version that is already there untouched, so the old copy has to go for the
        // new download to be stored.
        bundle_cache::Remove(info);
    } else {
        // CacheBundlesAsync is or was downloading this version; wait for it instead of downloading
        // twice. The signal is copied, since the map can change during the wait.
        if (const engine::Signal* caching = PrioBundlesCaching.Find(info.Hash)) co_await engine::Signal(*caching);
        if (BundlePtr bundle = bundle_cache::Open(info)) co_return bundle;
        const engine::FileContent packaged = engine::Package().Read("AssetBundles/" + info.NameHash);
        // The hash check in Keep rejects a packaged file of another version, and the search then
        // goes on.
        if (packaged && bundle_cache::Keep(info, packaged.bytes))
            if (BundlePtr bundle = bundle_cache::Open(info)) co_return bundle;
        if (loadType == AssetBundleLoadType::ForceLocal) co_return nullptr;
    }
    co_await Download(info);
    co_return bundle_cache::Open(info);
}

// Loads the atlases of a bundle that others depend on: their templates refer to its sprites only by name.
Async<void> BundleLoader::LoadAhead(std::string name, std::string needed_by) {
    const BundlePtr bundle = LoadedBundles.at(name)->Bundle;
    if (bundle->HoldsScenes()) {
        engine::LogError("Dependency on a scene file detected. Bundle: " + needed_by + " is dependent on: " + name);
        co_return;
    }
    for (const std::string& atlas : bundle->Names<engine::SpriteAtlas>())
        KeepAsset(name, co_await bundle->Load<engine::SpriteAtlas>(atlas));
}

void BundleLoader::KeepAsset(const std::string& bundleName, std::shared_ptr<void> asset) {
    if (const auto* wrapper = LoadedBundles.Find(FullName(bundleName))) (*wrapper)->assets.insert(std::move(asset));
}

// ---- Release ----

void BundleLoader::DeregisterReferencedAssetEx(const std::string& assetName, bool unload, bool destroyLoadedObjects,
                                               bool forceUnload) {
    std::set<std::string> released;
    for (const auto& [name, wrapper] : LoadedBundles) {
        const auto holder = wrapper->ReferencedAssets.find(assetName);
        if (holder == wrapper->ReferencedAssets.end()) continue;
        // Erases by iterator to remove a single entry. Erasing by name would drop the references
        // of all other loads with that name.
        wrapper->ReferencedAssets.erase(holder);
        released.insert(name);
    }
    // Done after the loop, because Unload removes entries from the map that the loop runs over.
    if (unload) Unload(released, destroyLoadedObjects, forceUnload);
}

// Collects what could go and what must stay, each with all dependencies, and unloads the
// difference. If A and B both need C and A is released, leaving is {A, C} and staying is {B, C},
// so only A goes. If A still has another reference, it stays as well, and keeps C.
void BundleLoader::Unload(const std::set<std::string>& released, bool destroyLoadedObjects, bool forceUnload) {
    std::set<std::string> leaving, staying;
    const auto add = [this](std::set<std::string>& names, const std::string& bundle) {
        for (const AssetBundleInfo* info : FetchAllDependencyInfo(bundle)) names.insert(info->Name);
    };
    for (const std::string& name : released) add(leaving, name);
    if (!forceUnload)
        for (const auto& [name, wrapper] : LoadedBundles)
            if (!leaving.contains(name) || !wrapper->ReferencedAssets.empty()) add(staying, name);

    for (const std::string& name : leaving) {
        const auto* present = LoadedBundles.Find(name);
        if (!present || staying.contains(name)) continue;
        // Holds the wrapper past its removal from the map. A Load that is still running has its
        // own pointer to it, notices the removal and returns null.
        const std::shared_ptr<BundleWrapper> wrapper = *present;
        LoadedBundles.Remove(name);
        if (!destroyLoadedObjects)
            left_.merge(wrapper->assets);
        else if (wrapper->Bundle)
            wrapper->Bundle->DestroyTemplates();
        wrapper->assets.clear();
        wrapper->Bundle = nullptr;
    }
}

// ---- Preloading ----

Async<void> BundleLoader::CacheBundlesAsync(std::vector<std::string> bundles, Progress progress) {
    const int total = int(bundles.size());
    int done = 0;
    for (const std::string& bundle : bundles) {
        // Copies the infos, as the pointers might not outlast the downloads.
        std::vector<AssetBundleInfo> missing;
        for (const AssetBundleInfo* info : FetchAllDependencyInfo(FullName(bundle)))
            if (!bundle_cache::Has(*info)) missing.push_back(*info);
        int downloaded = 0;
        for (const AssetBundleInfo& info : missing) {
            engine::Signal ended;
            // Skips bundles that Load is already handling, and versions that this function has
            // taken on before. Adding the signal ahead of the download is what lets Fetch wait for
            // it.
            if (LoadedBundles.Contains(info.Name) || !PrioBundlesCaching.TryAdd(info.Hash, ended)) continue;
            co_await Download(info);
            ended.Set();
            // Skipped bundles aren't counted: with 3 missing and 1 skipped, the last report here
            // is 2 of 3.
            if (progress) progress(done, total, ++downloaded, int(missing.size()));
        }
        // Unknown names count towards the total but never as done, so with 1 unknown among 4 the
        // last report is 3 of 4.
        if (Knows(bundle) && progress) progress(++done, total, 0, 0);
    }
}

}  // namespace game
