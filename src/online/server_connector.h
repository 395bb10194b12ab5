#pragma once
// The game's view of its server: where this version has its content, whether the device is online, and every message
// about the connection. Some of them end the game; their buttons work whatever happens behind them.
//
// The pop-ups are in assets/templates/start/connection.json. Without them all of this works unseen.

#include <memory>

#include "core/base/dispatcher.h"
#include "core/base/listeners.h"
#include "core/messages/session.h"
#include "engine/ui/button.h"
#include "engine/ui/text.h"
#include "online/version_to_server.h"

namespace game {

class ServerConnector final
    : public ListenerHandlerSingleton<ServerConnector, IMessageHandler<MDBAccessError, MsgSender::Server>,
                                      IMessageHandler<MUserReconnection, MsgSender::Server>,
                                      IMessageHandler<MUvoSessionExpired, MsgSender::Server>> {
public:
    // ---- The server of this version ----

    // Finds out where this version of the game has its content. Never ends when it may not play.
    engine::Async<void> Initialise();
    bool Initialised = false;
    std::shared_ptr<const VersionToServerEntry> VersionToServer;  // the row of this version of the game
    static OrvaneEnvironment Env() { return env_; }               // DEV until the row is known

    const std::string& GCBucketName() const { return VersionToServer->GCBucket; }
    static const std::string& GCUniversalBucketName();  // what it holds is for all versions

    // ---- Online or not ----

    // Looks every second from now on, and tells the player when the connection is lost.
    engine::TaskHandle CheckInternetConnectionInitial();

    // Set while the device is online. Whatever uses the network waits for it first.
    engine::Signal InternetConnectivityWaitHandle{engine::Signal::Mode::Manual, true};
    engine::Signal InternetConnectivityWaitHandleWrapper() const { return InternetConnectivityWaitHandle; }

    // Tells the player that it takes long, from so many seconds until `over` is set.
    static void QueueTimeoutFireAndForget(int timeoutSeconds, engine::Signal over);

    void ShowConnectivityPopup();
    void HideConnectivityPopup();
    void ShowTimeoutPopup();
    void HideTimeoutPopup();

    // ---- The end: the game can't go on, and closes when the player has read why ----

    void CriticalError(ErrorType error, const std::string& messageType, const std::string& additional);
    void NetworkError(ErrorType error);
    static void NewDataAvailable();  // the next start has it
    void ShowDisconnectPopup(const std::string& Msg, const std::string& headerKey);
    void ShowSessionExpired();  // somebody has signed in to this account elsewhere
    // A newer version is out, this device is too old for it (no entry), or the server rests.
    static void ShowAppVersionPopup(std::shared_ptr<const VersionToServerEntry> entry);
    bool IsAtTheEnd() const;  // one of the messages that end the game is shown

    // What the player asked for was no longer to be had. He is told, and the game loads afresh what there is.
    void ShowTooLate(ErrorType error, const std::string& messageType);
    void LookAgain();

    // While it is closed the game asks nothing and stores nothing: what it has in hand is no longer the player's.
    static void SetSessionOpen(bool open);
    static bool IsSessionOpen();

    void OnDisconnectClicked();
    void CloseGame();
    void GoToStore();

    // ---- In between ----

    void ShowSaveMigrationPopup(bool show);  // nothing can be touched meanwhile

    void Update() override;

private:
    void OnAwake() override;
    engine::Routine Handle(MDBAccessError::SMsg refusal) override;
    engine::Routine Handle(MUserReconnection::SMsg reply) override;
    engine::Routine Handle(MUvoSessionExpired::SMsg) override;

    static engine::Async<std::shared_ptr<const VersionToServerEntry>> GetServerToVersionInfo();
    engine::Routine WatchConnection();
    static engine::Async<void> WatchTimeout(int timeoutSeconds, engine::Signal over);
    void CheckInternetConnection();
    void CheckTimeoutTriggered();

    bool ForceClose = false;                                        // the next press on the message ends the game
    static inline bool DatabaseDisconnectionPopupRequired = false;  // something takes too long
    static inline OrvaneEnvironment env_ = OrvaneEnvironment::DEV;
    static const bool reset_;

    engine::Ref<engine::Object> DisconnectPopup, ConnectivityPopup, SessionExpiredPopup, AppVersionPopup,
        SaveMigrationPopup, TooLatePopup;
    engine::Ref<engine::Object> InitialConnectivityPopup;  // says that connecting takes long
    engine::Ref<engine::Text> DisconnectPopupHeader, DisconnectPopupText, AppVersionTitleText, AppVersionBodyText,
        SaveMigrationTitleText, SaveMigrationBodyText;
    engine::Ref<engine::Button> DisconnectPopupButton, SessionExpiredButton;
    engine::Ref<engine::Button> AppVersionButton, AppVersionExitButton;  // to the store; to the desk

    DESCRIBE(ServerConnector, base(engine::Component),
             fields(DisconnectPopup, DisconnectPopupHeader, DisconnectPopupText, DisconnectPopupButton,
                    ConnectivityPopup, InitialConnectivityPopup, SessionExpiredPopup, SessionExpiredButton,
                    AppVersionPopup, AppVersionButton, AppVersionExitButton, AppVersionTitleText, AppVersionBodyText,
                    SaveMigrationPopup, SaveMigrationTitleText, SaveMigrationBodyText, TooLatePopup),
             method(GoToStore, CloseGame, LookAgain))
};

}  // namespace game
