/*
 * Signs the player in and keeps track of who he is. InitialiseAccountsAsync starts the sign-in
 * service, listens for its changes and then sets the wait handle; CreateGuestAccountAsync trades
 * the device's number for a token and signs in with that. Both paths run ProjectAuthStateChanged,
 * which refreshes CurrentUser, the ids and the account type together.
 */
#include "persistence/orvane_accounts.h"

#include <algorithm>
#include <nlohmann/json.hpp>

#include "core/async/exponential_fall_off.h"
#include "engine/base/cipher.h"
#include "engine/base/text.h"
#include "engine/platform/preferences.h"
#include "persistence/server_connector.h"
#include "services/identity_provider.h"

using engine::Async;

namespace game {
namespace {

constexpr const char* kAccountKey = "fc-account";  // the preference with the number of this device's guest

// The flag is static, so it doesn't go away with the accounts object and has to be put back by
// hand.
const bool kReset = engine::Loop::OnReload([] { OrvaneAccounts::ProhibitDataPersistance = false; });

// The number that this device's guest keeps for good. It tells from which players he is.
std::string GetOrGenerateGuestAccountUID() {
    std::string id = engine::Preferences::GetText(kAccountKey);
    if (!id.empty()) return id;
    const OrvaneEnvironment env = ServerConnector::Env();
    // On QA the number becomes "QA_" and the GUID without its hyphens; a live number has no
    // prefix.
    if (env != OrvaneEnvironment::LIVE) id = std::string(engine::EnumName(env)) + "_";
    id += engine::Replace(engine::NewGuid(), "-", "");
    engine::Preferences::SetText(kAccountKey, id);
    // A guest whose number is lost is lost himself.
    if (!engine::Preferences::Save()) throw std::runtime_error("The number of the guest can't be saved");
    return id;
}

}  // namespace

std::string OrvaneAccounts::UserID() {
    return IsNull() || !Instance()->CurrentUser ? "" : Instance()->CurrentUser->id;
}

// ---- The start ----

Async<void> OrvaneAccounts::InitialiseAccountsAsync() {
    if (Initialised) co_return;
    co_await StartServices();
    // Initialised is set after the wait, so two overlapping calls can both get here. Removing
    // first keeps the handler from being added twice.
    ProjectAuth().changed.Remove(this, &OrvaneAccounts::ProjectAuthStateChanged);
    ProjectAuth().changed.Add(this, &OrvaneAccounts::ProjectAuthStateChanged);
    // Run by hand, so that CurrentUser and the account type are set before the handle wakes those
    // who wait, whether or not a change is reported.
    ProjectAuthStateChanged();
    Initialised = true;
    AccountsInitialisedWaitHandle.Set();
}

Async<void> OrvaneAccounts::StartServices() {
    co_await ExponentialFallOff([] { return ProjectAuth().Start(); },
                                {.errorType = ErrorType::OrvaneAccountsError, .callingFunctionName = "StartServices"});
    ProjectFunctions = &services::Functions::Of();
}

// ---- Guests ----

Async<void> OrvaneAccounts::CreateGuestAccountAsync() {
    return ExponentialFallOff([this] { return GuestSignInAsync(); },
                              {.errorType = ErrorType::OrvaneAccountsError, .callingFunctionName = "GuestSignInAsync"});
}

Async<void> OrvaneAccounts::GuestSignInAsync() {
    const engine::Json token =
        co_await services::Functions::Of().Call("requestGuestToken", {{"in", GetOrGenerateGuestAccountUID()}});
    co_await ProjectAuth().WithToken(token.get<std::string>());
    ProjectAuthStateChanged();
}

// ---- Who is signed in ----

void OrvaneAccounts::ProjectAuthStateChanged() {
    CurrentUser = ProjectAuth().CurrentUser();
    // With "a" signed in and then "b", CurrentUserID becomes "b" and PreviousUserID "a". A
    // sign-out keeps both, so the same player's return isn't taken for a change.
    if (CurrentUser && CurrentUser->id != CurrentUserID) PreviousUserID = std::exchange(CurrentUserID, CurrentUser->id);
    CacheCurrentUserAccountType();
}

void OrvaneAccounts::CacheCurrentUserAccountType() {
    using namespace services;
    const auto has = [&](std::initializer_list<const char*> providers) {
        return CurrentUser && std::ranges::any_of(CurrentUser->providers, [&](const Credential& credential) {
                   return std::ranges::find(providers, credential.provider) != providers.end();
               });
    };
    // The strongest link wins: email and Game Center together give Full. Without a user, both
    // tests fail and the type is Guest.
    account_type_ = has({kEmail, kFacebook, kApple, kGoogle}) ? AccountType::Full
                    : has({kGameService, kGameCenter})        ? AccountType::Social
                                                              : AccountType::Guest;
}

}  // namespace game
