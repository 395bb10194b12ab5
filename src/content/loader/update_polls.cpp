// Regular requests to the server while the game runs: is there new content, or has the state of this version changed?

#include "content/loader/data_loader.h"
#include "engine/base/log.h"
#include "engine/platform/device.h"
#include "online/clock/timer_manager.h"
#include "online/server_connector.h"

namespace game {
namespace {

constexpr double kPollInterval = 60;  // seconds from the end of one request to the next

// Treats a damaged list as if there were no news. The next request may succeed.
engine::Async<bool> FoundNews(engine::Async<bool> look) {
    try {
        co_return co_await look;
    } catch (const std::exception& error) {
        engine::LogWarning(error.what());
        co_return false;
    }
}

}  // namespace

void DataLoaderBase::CheckForFileUpdatesFireAndForget() {
    LookForFileUpdates();
}
void DataLoaderBase::CheckForBucketUpdatesFireAndForget() {
    LookForBucketUpdates();
}

void DataLoaderBase::ExpectNewData() {
    if (std::exchange(PendingDataChanges, true)) return;
    engine::LogInfo("There is new content. The player will be told before the next screen opens");
}

engine::Async<bool> DataLoaderBase::LookForNewData() {
    if (ShouldFetchNewData(co_await ReadHashes())) ExpectNewData();
    co_return PendingDataChanges;
}

engine::Async<void> DataLoaderBase::LookForFileUpdates() {
    if (!co_await FoundNews(LookForNewData()))
        TimerManager::AddTimer(kPollInterval, 1, this, &DataLoaderBase::LookForFileUpdates);
}

bool DataLoaderBase::ShouldFetchNewData(const FileHashes& newHashes) const {
    const std::vector<FileHashInfo>& known = ServerFileHashes.DataList;
    const auto is_known = [&](const FileHashInfo& file) {
        const auto old = std::ranges::find(known, file.Filename, &FileHashInfo::Filename);
        return old != known.end() && old->Hash == file.Hash;
    };
    return newHashes.DataList.size() != known.size() || !std::ranges::all_of(newHashes.DataList, is_known);
}

engine::Async<void> DataLoaderBase::LookForBucketUpdates() {
    if (!co_await FoundNews(LookForNewVersion()))
        TimerManager::AddTimer(kPollInterval, 1, this, &DataLoaderBase::LookForBucketUpdates);
}

engine::Async<bool> DataLoaderBase::LookForNewVersion() {
    const std::string text =
        co_await StreamJsonDataAsync("version_to_server.json", {.encrypted = false, .useUniversalFolder = true});
    const auto versions = engine::FromJson<VersionToServerInfo>(text, "version_to_server.json");
    const auto& known = ServerConnector::Instance()->VersionToServer;
    if (!versions || !known) co_return false;  // damaged, or the game is restarting and will ask anyway
    const auto entry = versions->GetServerAddressFromVersion(engine::Device().app_version);
    if (!entry || entry->IsInMaintenance()) {
        PendingNewVersion = true;
        CachedVersionEntry = entry;
        co_return true;
    }
    if (entry->GCBucket == known->GCBucket) co_return false;
    ExpectNewData();
    co_return true;
}

}  // namespace game
