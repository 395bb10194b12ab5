#include "online/orvane_accounts.h"

#include <nlohmann/json.hpp>

#include "core/game_session.h"
#include "engine/base/cipher.h"
#include "engine/base/log.h"
#include "engine/base/text.h"
#include "engine/platform/device.h"
#include "engine/platform/preferences.h"
#include "online/exponential_fall_off.h"
#include "online/server_connector.h"
#include "services/document_store.h"

using engine::Async;
using engine::Json;

namespace game {
namespace {

constexpr const char* kAccountKey = "fc-account";  // the preference with the number of this device's guest
constexpr const char* kSocialCancelKey = "social-auth-canceled";  // the player has declined the device's game service
constexpr const char* kPreviousLoadedVersion = "PreviousLoadedVersion";
constexpr const char* kSessions = "user_session_data";  // one document for each player, named after their id
constexpr const char* kSessionId = "session_id";
constexpr float kLongestStart = 60;  // seconds

const bool kReset = engine::Loop::OnReload([] { OrvaneAccounts::ProhibitDataPersistance = false; });

template <class Start>
std::invoke_result_t<Start> Retry(std::string name, Start start) {
    return ExponentialFallOff(std::move(start),
                              {.errorType = ErrorType::OrvaneAccountsError, .callingFunctionName = std::move(name)});
}

// Returns the number of this device's guest, which never changes. If it was created outside the live game, it starts
// with the environment.
std::string GetOrGenerateGuestAccountUID() {
    std::string id = engine::Preferences::GetText(kAccountKey);
    if (!id.empty()) return id;
    const OrvaneEnvironment env = ServerConnector::Env();
    if (env != OrvaneEnvironment::LIVE) id = std::string(engine::EnumName(env)) + "_";
    id += engine::Replace(engine::NewGuid(), "-", "");
    engine::Preferences::SetText(kAccountKey, id);
    // Without this number, guests can't get back to their account.
    if (!engine::Preferences::Save()) engine::LogError("The guest's account number can't be saved yet");
    return id;
}

}  // namespace

std::string OrvaneAccounts::UserID() {
    return IsNull() || !Instance()->CurrentUser ? "" : Instance()->CurrentUser->id;
}

// ---- The start ----

Async<void> OrvaneAccounts::InitialiseAccountsAsync() {
    if (Initialised) co_return;
    co_await ServerConnector::Instance()->InternetConnectivityWaitHandle;
    Start(GuardStart());
    const std::string last_version = engine::Preferences::GetText(kPreviousLoadedVersion);
    if (!last_version.empty() && last_version != engine::Device().app_version)
        engine::Preferences::Delete(kSocialCancelKey);

    // The question is outside Retry(), which would take a late answer for a slow network.
    if (const auto damage = co_await Retry("OpenRecords", &OrvaneAccounts::OpenRecords)) co_await BeginAnew(*damage);
    co_await Retry("StartServices", [this] { return StartServices(); });
    co_await SocialSignInAsync();
    Initialised = true;
    AccountsInitialisedWaitHandle.Set();
}

// Returns why the records can't be opened, if they and all their backups are damaged.
Async<std::optional<services::DamagedRecords>> OrvaneAccounts::OpenRecords() {
    try {
        co_await ProjectAuth().Start();
    } catch (const services::DamagedRecords& damage) {
        co_return damage;
    }
    co_return std::nullopt;
}

Async<void> OrvaneAccounts::BeginAnew(services::DamagedRecords damage) {
    engine::LogError("The player's progress is damaged, and so are all backups: " + std::string(damage.what()) +
                     ". The player is asked whether to begin anew");
    asks_player_ = true;
    if (!co_await AskToBeginAnew(damage.files)) co_return;  // StartServices() will fail, and end the game
    asks_player_ = false;
    co_await Retry("BeginAnew", [] { return Records().BeginAnew(); });
}

Async<void> OrvaneAccounts::StartServices() {
    co_await services::Functions::Of().Start();
    ProjectFunctions = &services::Functions::Of();
    ProjectAuth().changed.Remove(this, &OrvaneAccounts::ProjectAuthStateChanged);
    ProjectAuth().changed.Add(this, &OrvaneAccounts::ProjectAuthStateChanged);
    ProjectAuthStateChanged();
}

// The game can't start without the accounts. If a service never answers, this ends the wait with an error.
engine::Routine OrvaneAccounts::GuardStart() {
    const engine::Signal& online = ServerConnector::Instance()->InternetConnectivityWaitHandle;
    for (float waited = 0; waited < kLongestStart; co_await engine::NextFrame()) {
        if (Initialised || ServerConnector::Instance()->IsFatalErrorShown()) co_return;
        if (online.IsSet() && !asks_player_) waited += engine::Clock::Delta();
    }
    ServerConnector::Instance()->CriticalError(ErrorType::OrvaneAccountsError,
                                               "the player's account could not be opened within a minute", "");
}

Async<void> OrvaneAccounts::SocialSignInAsync() {
    if (engine::Preferences::GetInt(kSocialCancelKey) != 0) co_return;
    co_await SocialAuthenticateAsync(false);
    if (!IsSocialAuthenticated()) co_return;
    if (!CurrentUser) {
        co_await Retry("GooglePlaySignInAsync", [this] { return GooglePlaySignInAsync(); });
        co_return;
    }
    try {
        co_await GooglePlayLinkInitialAsync();
    } catch (const std::exception& error) {  // the player stays signed in as before
        engine::LogError(std::string("The account can't be linked to the game service: ") + error.what());
        TellSignInFailed("LOC_SIGN_IN_FAILED_MSG");
    }
    asks_player_ = false;
}

void OrvaneAccounts::PreventInitialSocialSignInPopup(bool prevent) {
    if (prevent)
        engine::Preferences::SetInt(kSocialCancelKey, 1);
    else
        engine::Preferences::Delete(kSocialCancelKey);
}

Async<void> OrvaneAccounts::SocialAuthenticateAsync(bool ignorePrevAttempts) {
    if (account_type_ == AccountType::Full) co_return;
    const bool is_settled = SocialSignInAttempted || engine::Preferences::GetInt(kSocialCancelKey) != 0;
    if (is_settled && !ignorePrevAttempts) co_return;
    SocialSignInAttempted = true;
    asks_player_ = true;
    co_await GetCredential(CredentialProvider::GooglePlay);
    asks_player_ = false;
}

// ---- Guests ----

Async<void> OrvaneAccounts::CreateGuestAccountAsync() {
    return Retry("GuestSignInAsync", [this] { return GuestSignInAsync(); });
}

Async<void> OrvaneAccounts::GuestSignInAsync() {
    const Json token =
        co_await services::Functions::Of().Call("requestGuestToken", {{"in", GetOrGenerateGuestAccountUID()}});
    co_await ProjectAuth().WithToken(token.get<std::string>());
    ProjectAuthStateChanged();
}

// ---- Who is signed in ----

void OrvaneAccounts::ProjectAuthStateChanged() {
    CurrentUser = ProjectAuth().CurrentUser();
    CacheCurrentUserAccountType();
    if (!CurrentUser || CurrentUser->id == CurrentUserID) return;
    CurrentUserID = CurrentUser->id;
    UpdateUserSession();
}

Async<std::string> OrvaneAccounts::GetCurrentUserTokenAsync() {
    return ProjectAuth().Token();
}

// ---- One device at a time ----

void OrvaneAccounts::UpdateUserSession() {
    has_claimed_session_ = false;
    SessionReferenceListener = services::DocumentStore::Instance().Watch(
        kSessions, CurrentUserID, [this](const std::optional<Json>& document) { HandleSessionValueChanged(document); });
    claim_.Stop();
    claim_ = Start(ClaimSession(CurrentUserID));
}

engine::Routine OrvaneAccounts::ClaimSession(std::string userID) {
    while (!has_claimed_session_) {
        co_await ServerConnector::Instance()->InternetConnectivityWaitHandle;
        try {
            co_await services::DocumentStore::Instance().Write(kSessions, userID,
                                                               {{kSessionId, GameSession::SessionID}});
            co_return;
        } catch (const services::ServiceError& error) {
            engine::LogWarning(std::string("The player's session on this device can't be registered yet: ") +
                               error.what());
        }
        co_await engine::RealSeconds(1);
    }
}

void OrvaneAccounts::HandleSessionValueChanged(const std::optional<Json>& document) {
    if (!document) {
        engine::LogWarning("HandleSessionValueChanged snapShot null for UserID: " + UserID());
        return;
    }
    const auto session = document->find(kSessionId);
    if (session == document->end()) return;
    const bool is_own = *session == GameSession::SessionID;
    // Before this device has written its own entry, it reads that of the previous device, which doesn't count.
    if (is_own)
        has_claimed_session_ = true;
    else if (has_claimed_session_)
        ServerConnector::Instance()->ShowSessionExpired();
}

}  // namespace game
