/*
 * Collects the names of the bundles that a JSON file lists for everyone and for the player's
 * current subchapter, and has BundleLoader cache them. While that runs, the callback passes its
 * counts to UpdateProgress(), which moves the loading bar. The work spans two waits, so the
 * coroutine holds a reference to its component and tests it before it touches members again.
 */
#include "content/bundles/priority_bundle_downloader.h"

#include "content/loader/data_loader.h"
#include "core/text/extension_methods.h"
#include "data/layer/data_layer.h"

namespace game {

REGISTER(PriorityBundleDownloader)

namespace {

constexpr const char* kFile = "config/priority_bundles.json";

}  // namespace

engine::Async<void> PriorityBundleDownloader::RunPriorityBundleLoading(bool showUI) {
    const engine::Ref<PriorityBundleDownloader> self = this;
    const int place = DataLayer::Instance()->UserGameData->CurrentSubchapterIndex;
    // Without a current subchapter nothing is fetched, not even the "Common" group.
    if (place <= 0) co_return;
    const std::string text = co_await DataLoader::Instance()->StreamJsonDataAsync(kFile);
    const auto groups = engine::FromJson<SerialisableDataList<PriorityBundleGroup>>(text, kFile);
    if (!groups) co_return;  // the bundles come when they are needed
    std::vector<std::string> bundles;
    // For place 3 this takes "Common" first, then "Sub_3", whatever their order in the file.
    for (const std::string& wanted : {std::string("Common"), "Sub_" + std::to_string(place)})
        for (const PriorityBundleGroup& group : groups->DataList)
            if (group.Group == wanted)
                std::ranges::copy(ExtensionMethods::SplitToStrings(group.Bundles, ','), std::back_inserter(bundles));

    if (self && LoadingUIRoot) LoadingUIRoot->SetActive(showUI && !bundles.empty());
    co_await BundleLoader::Instance()->CacheBundlesAsync(
        bundles, [self](int done, int total, int downloaded, int downloads) {
            if (self) self->UpdateProgress(done, total, downloaded, downloads);
        });
    if (self && LoadingUIRoot) LoadingUIRoot->SetActive(false);
}

void PriorityBundleDownloader::UpdateProgress(int majorProgress, int majorTotal, int minorProgress, int minorTotal) {
    if (!LoadingBar || majorTotal <= 0) return;
    // With 2 of 4 done and the minor count at 1 of 2, the bar shows (2 + 0.5) / 4 = 0.625. A minor
    // total of 0 counts as no part.
    const float part = minorTotal >= 1 ? float(minorProgress) / float(minorTotal) : 0;
    LoadingBar->SetValue((float(majorProgress) + part) / float(majorTotal));
}

}  // namespace game
