/*
 * Looks up groups of bundles in a JSON file and hands their names to BundleLoader for caching.
 * RunPriorityBundleLoading() chooses the groups by the player's place on the map and passes the
 * progress to a slider, while the background variant loads one fixed group and reports nothing.
 */
#include "start/priority_bundle_downloader.h"

#include "content/loader/data_loader.h"
#include "content/util/extension_methods.h"
#include "data/layer/data_layer.h"

namespace game {

REGISTER(PriorityBundleDownloader)

namespace {

constexpr const char* kFile = "config/priority_bundles.json";

// Returns the bundles of these groups. If kFile isn't valid JSON, returns none: bundles are also loaded when they are
// needed. But if the file can't be downloaded or decrypted, the game ends with an error, as with all content.
engine::Async<std::vector<std::string>> BundlesOf(std::vector<std::string> groups) {
    std::vector<std::string> bundles;
    const std::string text = co_await DataLoader::Instance()->StreamJsonDataAsync(kFile);
    const auto list = engine::FromJson<SerialisableDataList<PriorityBundleGroup>>(text, kFile);
    if (!list) co_return bundles;
    // The order of the wanted groups decides, not the order in the file: the bundles of "Common"
    // precede those of "Sub_3". Names that occur twice are kept twice.
    for (const std::string& wanted : groups)
        for (const PriorityBundleGroup& group : list->DataList)
            if (group.Group == wanted)
                std::ranges::copy(ExtensionMethods::SplitToStrings(group.Bundles, ','), std::back_inserter(bundles));
    co_return bundles;
}

engine::Async<void> LoadInBackground() {
    co_await BundleLoader::Instance()->CacheBundlesAsync(co_await BundlesOf({"Background"}), nullptr);
}

}  // namespace

engine::Async<void> PriorityBundleDownloader::RunPriorityBundleLoading(bool showUI) {
    // The object may be destroyed during a wait, for example by a restart. Members are therefore
    // used after a co_await, and in the callback, only if this reference still holds.
    const engine::Ref<PriorityBundleDownloader> self = this;
    const int place = DataLayer::Instance()->UserGameData->CurrentSubchapterIndex;
    if (place <= 0) co_return;
    const std::vector<std::string> bundles = co_await BundlesOf({"Common", "Sub_" + std::to_string(place)});
    if (self && LoadingUIRoot) LoadingUIRoot->SetActive(showUI && !bundles.empty());
    co_await BundleLoader::Instance()->CacheBundlesAsync(
        bundles, [self](int done, int total, int downloaded, int downloads) {
            if (self) self->UpdateProgress(done, total, downloaded, downloads);
        });
    if (self && LoadingUIRoot) LoadingUIRoot->SetActive(false);
}

void PriorityBundleDownloader::RunBackgroundBundleLoading() {
    LoadInBackground();
}

void PriorityBundleDownloader::UpdateProgress(int majorProgress, int majorTotal, int minorProgress, int minorTotal) {
    if (!LoadingBar || majorTotal <= 0) return;
    // The current bundle counts by its finished part: with 2 of 4 bundles and 1 of 2 downloads
    // done, the bar shows (2 + 0.5) / 4 = 0.625. Without downloads the part is 0.
    const float part = minorTotal >= 1 ? float(minorProgress) / float(minorTotal) : 0;
    LoadingBar->SetValue((float(majorProgress) + part) / float(majorTotal));
}

}  // namespace game
