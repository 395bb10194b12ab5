#include "persistence/server_connector.h"

#include "content/loader/data_loader.h"
#include "engine/platform/device.h"

namespace game {

engine::Async<void> ServerConnector::Initialise() {
    const engine::Ref<ServerConnector> self = this;
    const auto info = co_await DataLoader::Instance()->StreamJsonDataAsync<VersionToServerInfo>(
        "version_to_server.json", {.encrypted = false, .useUniversalFolder = true});
    if (!self) co_return;
    const auto row = info->GetServerAddressFromVersion(engine::Device().app_version);
    if (!row || !row->MaintenanceTitle.empty() || !row->MaintenanceBody.empty()) {
        ShowAppVersionPopup(row);
        co_await engine::Async<void>();
    }
    VersionToServer = row;
    Initialised = true;
}

}  // namespace game
