#pragma once
// The player's account. Players who haven't signed in anywhere are guests: only this device knows the number of their
// account. Guests can link their account to one that they have with a provider such as Google, and then play on any
// device. The dialogs for this are in FablecrestOrvaneAccounts.
//
//   // The key of all records of the player; empty if nobody is signed in.
//   const std::string id = OrvaneAccounts::UserID();
//
// An account can be played on one device at a time. The device that signs in writes its session to the cloud. The
// previous device reads that, and has to close the game.

#include <optional>

#include "core/base/singleton.h"
#include "online/cloud_function.h"
#include "services/record_store.h"
#include "services/sign_in.h"

namespace game {

class OrvaneAccounts : public MonoSingleton<OrvaneAccounts> {
public:
    enum class AccountType { Guest, Social, Full };  // linked to: nothing; the device's game service; another provider
    enum class CredentialProvider { Email, GooglePlay, GameCenter, Gmail, Backend, Facebook, Apple };

    // The names of the providers in the sign-in service. Unknown ones count as Backend, the studio's own.
    static std::string GetProviderStringFromEnum(CredentialProvider provider);
    static CredentialProvider GetCredentialProviderFromProviderString(std::string_view name);

    // ---- Who is signed in ----

    static std::string UserID();
    std::optional<services::User> CurrentUser;
    AccountType CurrentUserAccountType() const { return account_type_; }
    std::string GetCurrentUserNameFromProvider() const;     // the player's e-mail address, "Guest" or "None"
    engine::Async<std::string> GetCurrentUserTokenAsync();  // proves who the player is; empty if nobody is signed in

    // While this is set, RemoteDataSaver stores nothing, though its calls seem to succeed.
    static inline bool ProhibitDataPersistance = false;

    // ---- The start ----

    // Signs in the player who was signed in last, or else the one whom the device's game service knows, if any. If the
    // services for accounts can't be started, the game ends.
    engine::Async<void> InitialiseAccountsAsync();
    engine::Signal AccountsInitialisedWaitHandle;  // set once the accounts are initialised
    bool Initialised = false;

    virtual engine::Async<void> ShowStartupPrompt() = 0;  // completes when the player has chosen, or has no choice
    engine::Async<void> CreateGuestAccountAsync();        // signs in the guest of this device

    // ---- Other accounts of the player ----

    // Asks the device's game service who the player is. Without `ignorePrevAttempts`, this happens only once per start,
    // and not if the player has declined it in this version of the game. Does nothing if the account is linked to
    // another provider.
    engine::Async<void> SocialAuthenticateAsync(bool ignorePrevAttempts);
    static bool IsSocialAuthenticated();  // the device's game service knows the player

    // Each asks a provider who the player is there, and links that account to the current one. If it already belongs to
    // another player of this game who has made progress, the player chooses which of the two to continue with. If
    // anything fails, the current account stays as it is. The last three can also sign in a player who isn't signed in.
    engine::Async<void> GooglePlayLinkAsync();  // does nothing unless the player is a guest
    engine::Async<void> GameCenterLinkAsync();
    engine::Async<void> GoogleAccountLinkAsync();
    engine::Async<void> FacebookAccountLinkAsync();
    engine::Async<void> AppleAccountLinkAsync();

    // ---- Functions of the cloud ----

    CloudFunction GetTimeFunction() const { return GetFunction("requestTime"); }
    CloudFunction GetResetUserFunction() const { return GetFunction("resetUserSaveVersion20"); }

    DESCRIBE(OrvaneAccounts, base(engine::Component))

protected:
    struct Identity {  // the player's account with a provider, such as Google
        CredentialProvider provider;
        services::Credential credential;
    };

    // Tells the player that these files are damaged, so that no saved data can be read. Completes when they agree to
    // start over. Returns false if there is no dialog to ask with.
    virtual engine::Async<bool> AskToBeginAnew(std::vector<std::string> files) = 0;

    // Shows the progress of the player who is linked to `identity`, and offers to continue with it. If there is none,
    // signs in as that player if `signInIfNoSaveFound` is set, else does nothing.
    virtual engine::Async<void> CheckExistingAccountForSave(Identity identity, bool signInIfNoSaveFound) = 0;
    virtual void TellSignInFailed(const char* messageId) = 0;

    // The player's own sign-in, and a second one to look at another account.
    static services::SignIn& ProjectAuth();
    static services::SignIn& ProjectAuthTemp();
    static services::RecordStore& Records();                         // the records of all players
    engine::Async<void> SignInAsOther(CredentialProvider provider);  // as the user of ProjectAuthTemp()

    CloudFunction GetFunction(std::string name) const { return {ProjectFunctions, std::move(name)}; }
    static void PreventInitialSocialSignInPopup(bool prevent);

private:
    // The start.
    static engine::Async<std::optional<services::DamagedRecords>> OpenRecords();
    engine::Async<void> BeginAnew(services::DamagedRecords damage);
    engine::Async<void> StartServices();
    engine::Routine GuardStart();
    engine::Async<void> SocialSignInAsync();
    engine::Async<void> GooglePlaySignInAsync();
    engine::Async<void> GooglePlayLinkInitialAsync();
    engine::Async<void> GuestSignInAsync();

    // Linking.
    static engine::Async<std::optional<services::Credential>> GetCredential(CredentialProvider provider);
    engine::Async<void> LinkOrSignIn(CredentialProvider provider);
    engine::Async<services::LinkProblem> TryLinkAccountsAsync(Identity identity);
    engine::Async<void> AsyncLinkAccountsWithSaveCheck(Identity identity);
    engine::Async<void> AsyncLinkAccountsWithoutSaveCheck(Identity identity);
    static engine::Async<bool> HasProgress(std::string userID);
    engine::Async<void> SignInAs(Identity identity);
    engine::Async<void> UpdateCurrentUserProfile(CredentialProvider provider);

    // The signed-in user, and the session on this device.
    void ProjectAuthStateChanged();
    void CacheCurrentUserAccountType();
    void UpdateUserSession();
    engine::Routine ClaimSession(std::string userID);
    void HandleSessionValueChanged(const std::optional<engine::Json>& document);

    services::Functions* ProjectFunctions = nullptr;  // called as the signed-in player
    std::string CurrentUserID;                        // the latest user who was signed in
    AccountType account_type_ = AccountType::Guest;
    bool SocialSignInAttempted = false;
    bool asks_player_ = false;  // the player is being asked: GuardStart() doesn't count this time

    services::Subscription SessionReferenceListener;
    engine::TaskHandle claim_;
    bool has_claimed_session_ = false;
};

}  // namespace game
