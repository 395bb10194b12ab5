#pragma once
// The connection to the server: where this version of the game has its content, whether the device is online, and the
// messages to the player about it. Some of them end the game; their buttons work whatever happens behind them.
//
// The pop-ups are in assets/templates/start/connection.json. Without them, nothing is shown, and errors don't close the
// game.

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

    // Finds out where this version of the game has its content. Never completes if this version can't be played now.
    engine::Async<void> Initialise();
    bool Initialised = false;
    std::shared_ptr<const VersionToServerEntry> VersionToServer;  // the row of this version of the game
    static OrvaneEnvironment Env() { return env_; }               // DEV until the row is known

    const std::string& GCBucketName() const { return VersionToServer->GCBucket; }
    static const std::string& GCUniversalBucketName();  // with the files for all versions

    // ---- Online or not ----

    // Checks the connection about every second from now on, and tells the player when it is lost.
    engine::TaskHandle CheckInternetConnectionInitial();

    // Set while the device is online. Wait for it before you use the network.
    engine::Signal InternetConnectivityWaitHandle{engine::Signal::Mode::Manual, true};
    engine::Signal InternetConnectivityWaitHandleWrapper() const { return InternetConnectivityWaitHandle; }

    // Tells the player after `timeoutSeconds` that something takes long, until `over` is set.
    static void QueueTimeoutFireAndForget(int timeoutSeconds, engine::Signal over);

    void ShowConnectivityPopup();
    void HideConnectivityPopup();
    void ShowTimeoutPopup();
    void HideTimeoutPopup();

    // ---- Messages that end or reload the game when the player presses their button ----

    // Only the log shows the reason. The player also sees `additional`. Both can be empty.
    void CriticalError(ErrorType error, const std::string& reason, const std::string& additional);
    void NetworkError(ErrorType error);
    static bool HasFailed() { return has_failed_; }  // one of these two errors has ended the game
    static void NewDataAvailable();                  // the game has to restart to load it
    void ShowDisconnectPopup(const std::string& Msg, const std::string& headerKey);
    void ShowSessionExpired();  // the player has signed in on another device
    // Tells the player that the server is in maintenance, or if `entry` is null, that there is a newer version, or that
    // this device is too old for it.
    static void ShowAppVersionPopup(std::shared_ptr<const VersionToServerEntry> entry);
    bool IsFatalErrorShown() const;  // a message that ends or reloads the game is shown

    // The server has refused a request, because the game's data is out of date. Tells the player so, unless the game
    // ends or reloads anyway; the button reloads the game.
    void ShowDataOutOfDate(ErrorType error, const std::string& messageType);
    void LookAgain();

    // While the session is closed, the game sends no requests and saves no records. Otherwise its data could overwrite
    // what another device has saved, or the records of the account that the player has changed to.
    static void SetSessionOpen(bool open);
    static bool IsSessionOpen();

    void OnDisconnectClicked();
    void CloseGame();
    void GoToStore();

    // ---- Other messages ----

    void ShowSaveMigrationPopup(bool show);  // blocks all input while it is shown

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

    bool ForceClose = false;                                        // the button of DisconnectPopup closes the game
    static inline bool DatabaseDisconnectionPopupRequired = false;  // a request has exceeded its time limit
    static inline bool has_failed_ = false;
    static inline OrvaneEnvironment env_ = OrvaneEnvironment::DEV;
    static const bool reset_;

    engine::Ref<engine::Object> DisconnectPopup, ConnectivityPopup, SessionExpiredPopup, AppVersionPopup,
        SaveMigrationPopup, TooLatePopup;
    engine::Ref<engine::Object> InitialConnectivityPopup;  // says that connecting takes longer than usual
    engine::Ref<engine::Text> DisconnectPopupHeader, DisconnectPopupText, AppVersionTitleText, AppVersionBodyText,
        SaveMigrationTitleText, SaveMigrationBodyText;
    engine::Ref<engine::Button> DisconnectPopupButton, SessionExpiredButton;
    engine::Ref<engine::Button> AppVersionButton, AppVersionExitButton;  // opens the store; closes the game

    DESCRIBE(ServerConnector, base(engine::Component),
             fields(DisconnectPopup, DisconnectPopupHeader, DisconnectPopupText, DisconnectPopupButton,
                    ConnectivityPopup, InitialConnectivityPopup, SessionExpiredPopup, SessionExpiredButton,
                    AppVersionPopup, AppVersionButton, AppVersionExitButton, AppVersionTitleText, AppVersionBodyText,
                    SaveMigrationPopup, SaveMigrationTitleText, SaveMigrationBodyText, TooLatePopup),
             method(GoToStore, CloseGame, LookAgain))
};

}  // namespace game
