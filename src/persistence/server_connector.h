#pragma once
// Watches the connection to the game's server, and tells the player when the game can't go on.

#include <memory>

#include "core/base/singleton.h"
#include "data/messages/error_type.h"
#include "engine/base/not_built.h"
#include "persistence/version_to_server.h"

namespace game {

class DisconnectPopup;

class ServerConnector final : public MonoSingleton<ServerConnector> {
public:
    std::shared_ptr<const VersionToServerEntry> VersionToServer;  // the row of this version of the game
    bool Initialised = false;

    // Set while the device is online. Whatever uses the network waits for it first.
    engine::Signal InternetConnectivityWaitHandle{engine::Signal::Mode::Manual, true};

    void CheckInternetConnectionInitial() { NOT_BUILT("the message about a lost connection"); }

    // Finds out where this version of the game has its content. Never ends when it may not play.
    engine::Async<void> Initialise();

    // These show a message that ends with the game.
    static void NewDataAvailable();
    static void ShowAppVersionPopup(std::shared_ptr<const VersionToServerEntry> versionToServerEntry) {
        NOT_BUILT("the message about a new version");
    }

    // Tells the player that it takes long, from so many seconds until `over` is set.
    static void QueueTimeoutFireAndForget(int timeoutSeconds, engine::Signal over) {
        NOT_BUILT("the message about a slow connection");
    }

    // Tells the player that the game can't go on, and ends it when he has read that.
    void CriticalError(ErrorType error, const std::string& messageType, const std::string& additional);

    static bool HasToldTheEnd() { return !IsNull() && Instance()->Popup; }

    DESCRIBE(ServerConnector)

private:
    void ShowDisconnectPopup(const std::string& text, const std::string& headerKey);

    engine::Ref<DisconnectPopup> Popup;  // once there was a reason for it
};

}  // namespace game
