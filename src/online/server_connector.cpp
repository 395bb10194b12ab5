/*
 * Finds the server for this version of the game, watches the network connection and shows the
 * messages that interrupt or end the game. Initialise() publishes the row of this version, and
 * WatchConnection() polls the network and drives InternetConnectivityWaitHandle, on which network
 * code waits. Slow requests only set a shared flag in WatchTimeout(); the same polling loop turns
 * it into a pop-up. Errors meet in ShowDisconnectPopup(), where ForceClose decides whether the
 * button also closes the game. Refusals and expired sessions arrive through the Handle() methods
 * at the end.
 */
#include "online/server_connector.h"

#include "content/config/build_settings.h"
#include "content/loader/data_loader.h"
#include "content/localisation/localise.h"
#include "content/util/scene_helpers.h"
#include "core/game_session.h"
#include "core/input_gate.h"
#include "core/optional_parts.h"
#include "engine/base/log.h"
#include "engine/base/text.h"
#include "engine/platform/device.h"
#include "engine/platform/http.h"
#include "online/exponential_fall_off.h"
#include "online/message_popup.h"
#include "online/orvane_accounts.h"
#include "online/server_wait.h"

namespace game {

SYSTEM(ServerConnector)

namespace {

constexpr int kFirstReplyTimeout = 15;  // seconds; then the player is told that the server is slow
constexpr const char* kCriticalError = "A critical error has occurred. Please restart the game. Error: {0}";

// Returns whether a file of the content on this machine is missing or damaged. Then another start doesn't help.
bool IsContentBroken(ErrorType error) {
    // With any other address, the same two errors can come from a download, and then another start
    // may help.
    return (error == ErrorType::GCDownloadFailed || error == ErrorType::AssetBundleLoadFailed) &&
           BuildSettings::Current().ContentAddress.starts_with("file:");
}

// Writes why the game has to close. The player sees the same error number.
void LogEnd(ErrorType error, const std::string& reason, const std::string& additional) {
    std::string text =
        "The game has to close: error " + std::to_string(int(error)) + ", " + std::string(engine::EnumName(error));
    // Empty details are left out, so a reason "A" without additional text adds just ": A".
    for (const std::string& detail : {reason, additional})
        if (!detail.empty()) text += ": " + detail;
    if (IsContentBroken(error)) text += ". Building or installing the game again restores its content";
    engine::LogError(text);
}

// Returns the message for the player. The details are in the log.
std::string WordsFor(ErrorType error) {
    const char* id = IsContentBroken(error) ? "LOC_CONTENT_BROKEN" : "LOC_NETWORK_ERROR_CRITICAL";
    // For an error with the number 7, the fallback text ends in "Error: 7". LogEnd() writes that
    // number too, so a player's report can be matched with the log.
    return engine::Replace(LocaliseOr(id, kCriticalError), "{0}", std::to_string(int(error)));
}

// The player has to be able to press the button of a message, even if input was blocked when it appeared.
void UnblockInput() {
    EventSystemSingleton::SwitchInput(true);
    EventSystemSingleton::AllowInput();
}

}  // namespace

// The constant exists for its initialiser, which registers the function. Static members outlive
// the component, so a reload has to put them back. has_failed_ isn't reset here, so HasFailed()
// stays true.
const bool ServerConnector::reset_ = engine::Loop::OnReload([] {
    DatabaseDisconnectionPopupRequired = false;
    env_ = OrvaneEnvironment::DEV;
});

void ServerConnector::OnAwake() {
    // Both buttons are optional. The store, exit and reload buttons aren't connected here; their
    // methods are listed in DESCRIBE in the header.
    if (DisconnectPopupButton) DisconnectPopupButton->Clicked.Add(this, &ServerConnector::OnDisconnectClicked);
    if (SessionExpiredButton) SessionExpiredButton->Clicked.Add(this, &ServerConnector::CloseGame);
}

// The button of a message that ends the game must always work. A screen change behind it blocks input, and may never
// finish, for example because it waits for the server.
void ServerConnector::Update() {
    if (IsFatalErrorShown()) EventSystemSingleton::SwitchInput(true);
}

// ---- The server of this version ----

const std::string& ServerConnector::GCUniversalBucketName() {
    return BuildSettings::Current().UniversalBucket;
}

engine::Async<void> ServerConnector::Initialise() {
    // The component can be destroyed during the download. The Ref then tests as false, and no
    // member may be touched.
    const engine::Ref<ServerConnector> self = this;
    const auto row = co_await GetServerToVersionInfo();
    if (!self) co_return;
    // No row means that the list doesn't have this version of the game.
    if (!row || row->IsInMaintenance()) {
        ShowAppVersionPopup(row);
        // This never completes, so whatever awaits Initialise() stays behind the pop-up, and
        // Initialised stays false.
        co_await engine::Async<void>();
    }
    VersionToServer = row;
    env_ = row->_Env;
    // Set last: code that sees it as true can rely on VersionToServer, which GCBucketName()
    // dereferences without a check.
    Initialised = true;
}

engine::Async<std::shared_ptr<const VersionToServerEntry>> ServerConnector::GetServerToVersionInfo() {
    // Has to be a named variable, so that it lives until the download is over. A temporary would
    // be gone at the end of this line.
    const fall_off::Watch watch(kFirstReplyTimeout);
    // The file comes from the universal folder, because the bucket of this version is only known
    // once the file has been read.
    const auto info = co_await DataLoader::Instance()->StreamJsonDataAsync<VersionToServerInfo>(
        "version_to_server.json", {.encrypted = false, .useUniversalFolder = true});
    co_return info->GetServerAddressFromVersion(engine::Device().app_version);
}

// ---- Online or not ----

engine::TaskHandle ServerConnector::CheckInternetConnectionInitial() {
    return Start(WatchConnection());
}

engine::Routine ServerConnector::WatchConnection() {
    for (;;) {
        CheckInternetConnection();
        CheckTimeoutTriggered();
        // Looks twice as often while offline, so that the game goes on soon after the network
        // returns. Real time keeps the checks running if game time is stopped.
        co_await engine::RealSeconds(engine::NetworkReachable() ? 1 : 0.5f);
    }
}

void ServerConnector::CheckInternetConnection() {
    // The old state only limits the log to one line per change. The signal and the pop-up are set
    // on every pass, so a pop-up that had to give way to another message appears on a later pass.
    const bool was_online = InternetConnectivityWaitHandle.IsSet();
    if (engine::NetworkReachable()) {
        if (!was_online) engine::LogInfo("The network connection is back");
        InternetConnectivityWaitHandle.Set();
        HideConnectivityPopup();
    } else {
        if (was_online) engine::LogInfo("There is no network connection. The game waits for it");
        InternetConnectivityWaitHandle.Reset();
        ShowConnectivityPopup();
    }
}

void ServerConnector::ShowConnectivityPopup() {
    if (!IsShown(DisconnectPopup)) ShowMessage(ConnectivityPopup);
}
void ServerConnector::HideConnectivityPopup() {
    ShowMessage(ConnectivityPopup, false);
}

void ServerConnector::QueueTimeoutFireAndForget(int timeoutSeconds, engine::Signal over) {
    // Nobody awaits the result; the watch runs on by itself. It uses Instance() without a check,
    // hence the condition.
    if (Instance()) WatchTimeout(timeoutSeconds, over);
}

engine::Async<void> ServerConnector::WatchTimeout(int timeoutSeconds, engine::Signal over) {
    // The time limit starts only once the device is online. With a limit of 15 seconds and an
    // `over` that is set after 20, the flag is true for the last 5.
    co_await Instance()->InternetConnectivityWaitHandle;
    co_await engine::UntilOrTimeout(float(timeoutSeconds), [over] { return over.IsSet(); });
    // The wait above ends both when `over` is set and when the time is up, so this tells the two
    // apart.
    if (over.IsSet()) co_return;
    DatabaseDisconnectionPopupRequired = true;
    co_await over;
    DatabaseDisconnectionPopupRequired = false;
}

void ServerConnector::CheckTimeoutTriggered() {
    // The pop-up follows the flag only when WatchConnection() comes by, so it can lag behind by up
    // to about a second.
    if (DatabaseDisconnectionPopupRequired)
        ShowTimeoutPopup();
    else
        HideTimeoutPopup();
}

void ServerConnector::ShowTimeoutPopup() {
    // This message has the lowest rank: it gives way to a lost connection and to an error.
    if (!IsShown(DisconnectPopup) && !IsShown(ConnectivityPopup)) ShowMessage(InitialConnectivityPopup);
}
void ServerConnector::HideTimeoutPopup() {
    ShowMessage(InitialConnectivityPopup, false);
}

// ---- Messages that end the game ----

bool ServerConnector::IsFatalErrorShown() const {
    // The two connectivity pop-ups are missing on purpose, because they vanish by themselves and
    // don't end the game.
    return IsShown(DisconnectPopup) || IsShown(AppVersionPopup) || IsShown(SessionExpiredPopup) ||
           IsShown(TooLatePopup);
}

void ServerConnector::CriticalError(ErrorType error, const std::string& reason, const std::string& additional) {
    // Logged first, so that the error is on record even if there is no pop-up to show it.
    LogEnd(error, reason, additional);
    has_failed_ = true;
    std::string text = WordsFor(error);
    if (!additional.empty()) text += "\r\n\r\n" + additional;
    // Has to be set before the player can press the button, because OnDisconnectClicked() closes
    // the game only if it is true.
    ForceClose = true;
    ShowDisconnectPopup(text, "LOC_NETWORK_ERROR_HEADER");
}

void ServerConnector::ShowDataOutOfDate(ErrorType error, const std::string& messageType) {
    engine::LogWarning("The server refuses " + messageType + ": " + std::string(engine::EnumName(error)));
    // A message that is already shown ends or reloads the game anyway, so a second one isn't put
    // on top of it.
    if (IsFatalErrorShown()) return;
    ShowMessage(TooLatePopup);
    UnblockInput();
}

void ServerConnector::LookAgain() {
    ShowMessage(TooLatePopup, false);
    // The refused request may have left the cover up. Hiding it also allows input again, unless a
    // curtain is down.
    if (!ServerWait::IsNull()) ServerWait::Hide();
    GameSession::ReloadGame.Raise();
}

void ServerConnector::NetworkError(ErrorType error) {
    LogEnd(error, "", "");
    has_failed_ = true;
    ForceClose = true;
    ShowDisconnectPopup(WordsFor(error), "LOC_NETWORK_ERROR_HEADER");
}

void ServerConnector::NewDataAvailable() {
    engine::LogWarning("There is new content, so the game has to be started again");
    ServerConnector* connector = Instance();
    // ForceClose makes the button close the game, but has_failed_ stays as it is, because new
    // content isn't an error.
    connector->ForceClose = true;
    connector->ShowDisconnectPopup(LocaliseOr("LOC_DATA_CHANGE",
                                              "#New game data available. The game will now restart. Don't worry, you "
                                              "won't lose any progress!"),
                                   "LOC_DATA_CHANGE_HEADER");
}

void ServerConnector::ShowDisconnectPopup(const std::string& Msg, const std::string& headerKey) {
    if (!DisconnectPopup || !DisconnectPopupText) return;
    SetWords(DisconnectPopupHeader, LocaliseOr(headerKey, "NETWORK ERROR"));
    SetWords(DisconnectPopupText, Msg);
    ShowMessage(DisconnectPopup);
    UnblockInput();
    // Hidden after DisconnectPopup is shown. From then on, the checks in ShowConnectivityPopup()
    // and ShowTimeoutPopup() keep the polling loop from bringing them back.
    HideConnectivityPopup();
    HideTimeoutPopup();
}

void ServerConnector::OnDisconnectClicked() {
    ShowMessage(DisconnectPopup, false);
    HideConnectivityPopup();
    HideTimeoutPopup();
    // Reads and clears the flag in one step. If ShowDisconnectPopup() was called without
    // ForceClose, the button only removes the message.
    if (std::exchange(ForceClose, false)) CloseGame();
}

void ServerConnector::CloseGame() {
    UtilityMethods::QuitGame();
}

void ServerConnector::GoToStore() {
    engine::OpenAddress(BuildSettings::Current().StoreAddress);
    CloseGame();
}

void ServerConnector::SetSessionOpen(bool open) {
    // Saving and sending have separate switches, and the first is inverted. IsSessionOpen() reads
    // only the dispatcher, so without one the session counts as closed.
    OrvaneAccounts::ProhibitDataPersistance = !open;
    if (!Dispatcher::IsNull()) Dispatcher::Instance()->SetEnabled(open);
}
bool ServerConnector::IsSessionOpen() {
    return !Dispatcher::IsNull() && Dispatcher::Instance()->Enabled();
}

void ServerConnector::ShowSessionExpired() {
    // Closed before the message appears, so that nothing is sent or saved while the player reads
    // it.
    SetSessionOpen(false);
    ShowMessage(SessionExpiredPopup);
    UnblockInput();
}

void ServerConnector::ShowAppVersionPopup(std::shared_ptr<const VersionToServerEntry> entry) {
    ServerConnector& self = *Instance();
    // Maintenance comes before a device that is too old, and that before a new version. With no
    // entry, a device that is recent enough and an empty StoreAddress, the player sees the text
    // about a new version with the exit button.
    const bool is_in_maintenance = entry && entry->IsInMaintenance();
    const bool is_too_old = !is_in_maintenance && VersionToServerInfo::IsPhoneDeprecated();
    // Without a store, all that the player can do is close the game.
    const bool leads_to_store = !is_in_maintenance && !is_too_old && !BuildSettings::Current().StoreAddress.empty();
    std::string title = "LOADING_NEW_VERSION_HEADER", body = "LOADING_NEW_VERSION_MSG";
    if (is_too_old) title = "LOADING_DEPRECATED_HEADER", body = "LOADING_DEPRECATED_MSG";
    // These can be keys or plain text: each is also passed as its own fallback below.
    if (is_in_maintenance) title = entry->MaintenanceTitle, body = entry->MaintenanceBody;

    engine::LogWarning("This version of the game can't be played now: " + LocaliseOr(title, title));
    SetWords(self.AppVersionTitleText, LocaliseOr(title, title));
    SetWords(self.AppVersionBodyText,
             engine::Replace(LocaliseOr(body, body), "{0}", VersionToServerInfo::GetMinOSVersion()));
    SetShown(self.AppVersionButton, leads_to_store);
    SetShown(self.AppVersionExitButton, !leads_to_store);
    ShowMessage(self.AppVersionPopup);
    UnblockInput();
}

// ---- Other messages ----

void ServerConnector::ShowSaveMigrationPopup(bool show) {
    if (show) {
        SetWords(SaveMigrationTitleText, LocaliseOr("LOC_SAVE_UPGRADE_A", ""));
        SetWords(SaveMigrationBodyText, LocaliseOr("LOC_SAVE_UPGRADE_B", ""));
    }
    ShowMessage(SaveMigrationPopup, show);
    // Hiding the pop-up allows input even if something else had blocked it before.
    EventSystemSingleton::SwitchInput(!show);
}

// ---- Messages from the server ----

engine::Routine ServerConnector::Handle(MDBAccessError::SMsg refusal) {
    // Data that is out of date can be cured by a reload; any other refusal ends the game. The ID
    // of the message goes in as the reason, so the player doesn't see it.
    if (refusal.IsOutOfDate)
        ShowDataOutOfDate(refusal.Error, refusal.MessageID);
    else
        CriticalError(refusal.Error, refusal.MessageID, "");
    co_return;
}

engine::Routine ServerConnector::Handle(MUserReconnection::SMsg reply) {
    // Success needs no action. After a failure, the cover has to go before the reload, since the
    // reply it waits for may not come.
    if (reply.Success) co_return;
    if (!ServerWait::IsNull()) ServerWait::Hide();
    GameSession::ReloadGame.Raise();
}

engine::Routine ServerConnector::Handle(MUvoSessionExpired::SMsg) {
    ShowSessionExpired();
    co_return;
}

}  // namespace game
