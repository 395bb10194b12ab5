// The player's accounts with providers such as Google, and how they are linked to the account in this game.

#include <algorithm>
#include <nlohmann/json.hpp>

#include "core/game_session.h"
#include "engine/base/log.h"
#include "engine/base/text.h"
#include "online/orvane_accounts.h"
#include "online/server_connector.h"
#include "services/identity_provider.h"

using engine::Async;
using services::Credential;
using services::IdentityProvider;
using services::LinkProblem;

namespace game {
namespace {

using Provider = OrvaneAccounts::CredentialProvider;
using Type = OrvaneAccounts::AccountType;

// One row ties an enum value to the service's name for the provider and to the account type that
// it gives. FindProvider() can search by any of these columns.
struct KnownProvider {
    Provider provider;
    const char* name;
    Type account_type;  // the type of an account that is linked to this provider
};
constexpr KnownProvider kProviders[] = {
    {Provider::Email, services::kEmail, Type::Full},
    {Provider::GooglePlay, services::kGameService, Type::Social},
    {Provider::GameCenter, services::kGameCenter, Type::Social},
    {Provider::Gmail, services::kGoogle, Type::Full},
    {Provider::Facebook, services::kFacebook, Type::Full},
    {Provider::Apple, services::kApple, Type::Full},
};
// The row for whatever isn't in kProviders. It is kept out of the table, because FindProvider()
// returns it when the search fails.
constexpr KnownProvider kStudio = {Provider::Backend, services::kBackend, Type::Guest};

// Compares `value` with what `member` yields for each row; `member` can be a pointer to a field or
// a function. The returned reference stays valid, because both the table and kStudio are constants
// of this file.
template <class Value, class Member>
const KnownProvider& FindProvider(const Value& value, Member member) {
    const auto found = std::ranges::find(kProviders, value, member);
    return found == std::end(kProviders) ? kStudio : *found;
}

constexpr const char* kTempApp = "ProjectTempApp";

}  // namespace

std::string OrvaneAccounts::GetProviderStringFromEnum(CredentialProvider provider) {
    return FindProvider(provider, &KnownProvider::provider).name;
}
// Compares text. An unknown name gives Provider::Backend, the same result as the name of kStudio
// itself.
Provider OrvaneAccounts::GetCredentialProviderFromProviderString(std::string_view name) {
    return FindProvider(name, [](const KnownProvider& known) { return std::string_view(known.name); }).provider;
}

services::SignIn& OrvaneAccounts::ProjectAuth() {
    return services::SignIn::Of();
}
services::SignIn& OrvaneAccounts::ProjectAuthTemp() {
    return services::SignIn::Of(kTempApp);
}
// The environment's name selects the store. Env() is DEV until ServerConnector::Initialise() has
// found the row of this version, so an earlier call gets the store for DEV.
services::RecordStore& OrvaneAccounts::Records() {
    return services::RecordStore::Of(std::string(engine::EnumName(ServerConnector::Env())));
}

// Keeps the highest type among the linked providers, so it relies on the order of the values in
// AccountType. For example, a user with kBackend and kGoogle gives Guest, then Full, and ends as
// Full in either order of the list.
void OrvaneAccounts::CacheCurrentUserAccountType() {
    account_type_ = Type::Guest;
    if (!CurrentUser) return;
    for (const Credential& credential : CurrentUser->providers) {
        const Provider provider = GetCredentialProviderFromProviderString(credential.provider);
        account_type_ = std::max(account_type_, FindProvider(provider, &KnownProvider::provider).account_type);
    }
}

// Returns the email address of the first provider other than kBackend. A user who has only
// kBackend is "Guest", and no user at all is "None".
std::string OrvaneAccounts::GetCurrentUserNameFromProvider() const {
    if (!CurrentUser) return "None";
    const auto company = std::ranges::find_if(CurrentUser->providers, [](const services::Credential& credential) {
        return credential.provider != services::kBackend;
    });
    return company == CurrentUser->providers.end() ? "Guest" : company->email;
}

bool OrvaneAccounts::IsSocialAuthenticated() {
    return IdentityProvider::Of(services::kGameService).IsAuthenticated();
}

// ---- Asking a provider ----

// The provider asks the player in another program. When they come back from it, the game must not reload.
Async<std::optional<Credential>> OrvaneAccounts::GetCredential(CredentialProvider provider) {
    // Waits before the flag below is set, so that time spent offline doesn't count as being away
    // on purpose.
    co_await ServerConnector::Instance()->InternetConnectivityWaitHandle;
    GameSession::IsAwayOnPurpose = true;
    std::optional<Credential> credential;
    try {
        credential = co_await IdentityProvider::Of(GetProviderStringFromEnum(provider)).Authenticate();
    } catch (const services::Cancelled&) {
        // The caller gets an empty result for a cancelled request as well as for an error, so this
        // choice has to be recorded here, where the two can still be told apart.
        if (provider == CredentialProvider::GooglePlay) PreventInitialSocialSignInPopup(true);
    } catch (const services::ServiceError& error) {
        engine::LogError(std::string("SOCIAL SIGN IN ERROR: ") + error.what());
    }
    // Both handlers fall through to this line. A co_return inside one of them would leave the flag
    // set after the player is back.
    GameSession::IsAwayOnPurpose = false;
    co_return credential;
}

// ---- At the start, by the device's game service ----

Async<void> OrvaneAccounts::GooglePlaySignInAsync() {
    const auto credential = co_await GetCredential(Provider::GooglePlay);
    // The type is read after the wait, because the account can change while the provider asks the
    // player. This signs in as the provider's user instead of linking, so a Full account is left
    // alone.
    if (credential && account_type_ != Type::Full) co_await SignInAs({Provider::GooglePlay, *credential});
}

Async<void> OrvaneAccounts::GooglePlayLinkInitialAsync() {
    const auto credential = co_await GetCredential(Provider::GooglePlay);
    // Unlike GooglePlaySignInAsync(), this keeps the current user and adds the provider to it, so
    // it needs a user, and one that is still a guest.
    if (credential && CurrentUser && account_type_ == Type::Guest)
        co_await AsyncLinkAccountsWithoutSaveCheck({Provider::GooglePlay, *credential});
}

// ---- At the player's request ----

Async<void> OrvaneAccounts::GooglePlayLinkAsync() {
    // Checked first so that the provider doesn't ask in vain, and again after the wait, when the
    // account may no longer be a guest.
    if (account_type_ != Type::Guest) co_return;
    const auto credential = co_await GetCredential(Provider::GooglePlay);
    if (credential && CurrentUser && account_type_ == Type::Guest)
        co_await AsyncLinkAccountsWithSaveCheck({Provider::GooglePlay, *credential});
}

Async<void> OrvaneAccounts::GameCenterLinkAsync() {
    const auto credential = co_await GetCredential(Provider::GameCenter);
    // The account type doesn't matter here: a user who is already linked to another provider can
    // add Game Center too.
    if (credential && CurrentUser) co_await AsyncLinkAccountsWithSaveCheck({Provider::GameCenter, *credential});
}

Async<void> OrvaneAccounts::GoogleAccountLinkAsync() {
    // This isn't a coroutine itself. It hands on the Async of LinkOrSignIn(), and the caller
    // awaits that one. The next two methods do the same.
    return LinkOrSignIn(Provider::Gmail);
}
Async<void> OrvaneAccounts::FacebookAccountLinkAsync() {
    return LinkOrSignIn(Provider::Facebook);
}
Async<void> OrvaneAccounts::AppleAccountLinkAsync() {
    return LinkOrSignIn(Provider::Apple);
}

// Without a credential, whether by cancelling or by an error, the provider is signed out again.
// With one, the path depends on CurrentUser: linking needs a user to link to, so without one the
// credential goes straight to the check for an existing save.
Async<void> OrvaneAccounts::LinkOrSignIn(CredentialProvider provider) {
    const auto credential = co_await GetCredential(provider);
    if (!credential)
        IdentityProvider::Of(GetProviderStringFromEnum(provider)).SignOut();
    else if (CurrentUser)
        co_await AsyncLinkAccountsWithSaveCheck({provider, *credential});
    else
        co_await CheckExistingAccountForSave({provider, *credential}, true);
}

// ---- Linking ----

Async<LinkProblem> OrvaneAccounts::TryLinkAccountsAsync(Identity identity) {
    const LinkProblem problem = co_await ProjectAuth().Link(identity.credential);
    // After any problem, the user and the profile stay as they were. UpdateCurrentUserProfile()
    // comes last, because it looks for the new provider in CurrentUser.
    if (problem == LinkProblem::None) {
        ProjectAuthStateChanged();
        co_await UpdateCurrentUserProfile(identity.provider);
    }
    co_return problem;
}

Async<void> OrvaneAccounts::AsyncLinkAccountsWithSaveCheck(Identity identity) {
    const LinkProblem problem = co_await TryLinkAccountsAsync(identity);
    if (problem == LinkProblem::EmailInUse) engine::LogError("AsyncLinkAccountsWithSaveCheck EmailAlreadyInUse");
    // The credential already belongs to another account, so it can't be linked. Which account to
    // go on with is settled by the check.
    if (problem == LinkProblem::CredentialInUse) co_await CheckExistingAccountForSave(identity, false);
}

// The player hasn't asked for this, so it must not replace any progress without asking them.
Async<void> OrvaneAccounts::AsyncLinkAccountsWithoutSaveCheck(Identity identity) {
    const LinkProblem problem = co_await TryLinkAccountsAsync(identity);
    if (problem == LinkProblem::EmailInUse) engine::LogError("AsyncLinkAccountsWithoutSaveCheck EmailAlreadyInUse");
    if (problem == LinkProblem::Failure) TellSignInFailed("LOC_SIGN_IN_FAILED_MSG");
    // Success ends here too; only a credential that is in use needs the steps below.
    if (problem != LinkProblem::CredentialInUse) co_return;
    // A guest without a record has nothing to lose, so the game changes to the other account
    // without a question.
    if (!co_await HasProgress(CurrentUserID)) {
        co_await SignInAs(identity);
        co_return;
    }
    // A copy, because CurrentUserID can change during the check. If both are equal afterwards, the
    // player has stayed with the guest account.
    const std::string guest = CurrentUserID;
    asks_player_ = true;
    co_await CheckExistingAccountForSave(identity, false);
    if (CurrentUserID == guest) PreventInitialSocialSignInPopup(true);  // otherwise each start would ask again
}

// Takes the ID by value, so that the coroutine has its own copy while it waits, even if
// CurrentUserID changes. Only the existence of the record counts, not what is in it.
Async<bool> OrvaneAccounts::HasProgress(std::string userID) {
    try {
        co_return (co_await Records().Get("user_data/" + userID)).has_value();
    } catch (const services::ServiceError&) {
        co_return true;  // unknown: assume that there is progress, so that it isn't lost
    }
}

// ---- Signing in as another user ----

Async<void> OrvaneAccounts::SignInAs(Identity identity) {
    co_await ProjectAuth().WithCredential(identity.credential);
    ProjectAuthStateChanged();
    co_await UpdateCurrentUserProfile(identity.provider);
}

Async<void> OrvaneAccounts::SignInAsOther(CredentialProvider provider) {
    // Gets a token through the app kTempApp and signs in to the main app with it, so no credential
    // of a provider is needed here.
    const engine::Json token = co_await services::Functions::Of(kTempApp).Call("requestCurrentUserToken", {});
    co_await ProjectAuth().WithToken(token.get<std::string>());
    ProjectAuthStateChanged();
    co_await UpdateCurrentUserProfile(provider);
}

// If the player has no name in this game yet, takes over the one that they have with the provider.
Async<void> OrvaneAccounts::UpdateCurrentUserProfile(CredentialProvider provider) {
    // A name that consists only of spaces counts as no name. A name that the player already has is
    // never replaced.
    if (!CurrentUser || !engine::Trim(CurrentUser->name).empty()) co_return;
    const auto company =
        std::ranges::find(CurrentUser->providers, GetProviderStringFromEnum(provider), &Credential::provider);
    if (company == CurrentUser->providers.end() || engine::Trim(company->name).empty()) co_return;
    co_await ProjectAuth().Rename(company->name);
    // Fetched again after the change, since CurrentUser could otherwise still hold the old name.
    CurrentUser = ProjectAuth().CurrentUser();
}

}  // namespace game
