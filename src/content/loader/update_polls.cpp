// Regular looks at the server while the game runs: whether there is new content, or news about this version.

#include "content/loader/data_loader.h"
#include "core/clock/timer_manager.h"
#include "engine/base/log.h"
#include "engine/base/text.h"
#include "engine/platform/device.h"
#include "persistence/server_connector.h"

namespace game {
namespace {

constexpr double kInterval = 60;  // seconds, from the end of one look to the next

}  // namespace

void DataLoaderBase::CheckForFileUpdatesFireAndForget() {
    LogUsage();  // this is the last thing that a start of the game does
    LookForFileUpdates();
}
void DataLoaderBase::CheckForBucketUpdatesFireAndForget() {
    LookForBucketUpdates();
}

engine::Async<void> DataLoaderBase::LookForFileUpdates() {
    const engine::Ref<DataLoaderBase> self = this;
    const FileHashes now = co_await ReadHashes();
    if (!self) co_return;
    PendingDataChanges |= ShouldFetchNewData(now);
    if (PendingDataChanges) co_return;
    TimerManager::AddTimer(kInterval, 1, self.Get(), &DataLoaderBase::LookForFileUpdates);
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
    const engine::Ref<DataLoaderBase> self = this;
    const std::string text =
        co_await StreamJsonDataAsync("version_to_server.json", {.encrypted = false, .useUniversalFolder = true});
    const auto versions = engine::FromJson<VersionToServerInfo>(text, "version_to_server.json");
    if (!self || !versions) co_return;
    const auto entry = versions->GetServerAddressFromVersion(engine::Device().app_version);
    if (!entry || !entry->MaintenanceTitle.empty() || !entry->MaintenanceBody.empty()) {
        PendingNewVersion = true;
        CachedVersionEntry = entry;
        co_return;
    }
    if (entry->GCBucket != ServerConnector::Instance()->VersionToServer->GCBucket) {
        PendingDataChanges = true;
        co_return;
    }
    TimerManager::AddTimer(kInterval, 1, self.Get(), &DataLoaderBase::LookForBucketUpdates);
}

}  // namespace game
