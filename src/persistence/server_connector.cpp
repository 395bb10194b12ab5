/*
 * Finds the row of this game version at the start, and shows the popup for a game that can't go
 * on. Initialise loads the version list and either sets VersionToServer or holds the start for
 * good. NewDataAvailable and CriticalError put their texts together and meet in
 * ShowDisconnectPopup, which keeps one popup for later messages.
 */
#include "persistence/server_connector.h"

#include "content/loader/data_loader.h"
#include "content/localisation/localise.h"
#include "engine/base/text.h"
#include "engine/platform/device.h"
#include "engine/scene/template.h"
#include "persistence/disconnect_popup.h"

namespace game {

SYSTEM(ServerConnector)

namespace {

constexpr const char* kPopup = "start/disconnect";

}  // namespace

engine::Async<void> ServerConnector::Initialise() {
    const engine::Ref<ServerConnector> self = this;
    const auto info = co_await DataLoader::Instance()->StreamJsonDataAsync<VersionToServerInfo>(
        "version_to_server.json", {.encrypted = false, .useUniversalFolder = true});
    // The connector may have been destroyed during the load.
    if (!self) co_return;
    const auto row = info->GetServerAddressFromVersion(engine::Device().app_version);
    if (!row || row->IsInMaintenance()) {
        ShowAppVersionPopup(row);
        // This wait never ends, so whoever awaits Initialise doesn't get past it, and Initialised
        // stays false.
        co_await engine::Async<void>();
    }
    VersionToServer = row;
    Initialised = true;
}

// ---- When the game can't go on ----

void ServerConnector::NewDataAvailable() {
    Instance()->ShowDisconnectPopup(LocaliseOr("LOC_DATA_CHANGE",
                                               "#New game data available. The game will now restart. Don't worry, you "
                                               "won't lose any progress!"),
                                    "LOC_DATA_CHANGE_HEADER");
}

void ServerConnector::CriticalError(ErrorType error, const std::string& messageType, const std::string& additional) {
    const std::string number = std::to_string(int(error));
    // Logged first, so the error leaves a trace even where the popup has no template.
    engine::LogError("Critical error " + number + " " + messageType + " " + additional);
    std::string text = engine::Replace(
        LocaliseOr("LOC_NETWORK_ERROR_CRITICAL", "A critical error has occurred. Please restart the game. Error: {0}"),
        "{0}", number);
    // With number 7, the type "Load" and the fallback text, the message ends in "Error: 7 | Load";
    // an additional text follows after a blank line.
    if (!messageType.empty()) text += " | " + messageType;
    if (!additional.empty()) text += "\r\n\r\n" + additional;
    ShowDisconnectPopup(text, "LOC_NETWORK_ERROR_HEADER");
}

void ServerConnector::ShowDisconnectPopup(const std::string& text, const std::string& headerKey) {
    // Made for the first message and then reused, so a later message replaces an earlier one.
    if (!Popup && engine::Template::Exists(kPopup))
        Popup = engine::Copy(engine::Template::Load(kPopup), GetObject())->Get<DisconnectPopup>();
    if (Popup) Popup->Show(LocaliseOr(headerKey, "NETWORK ERROR"), text);
}

}  // namespace game
