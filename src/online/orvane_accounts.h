#pragma once
// Who plays. At first he is a guest: this device knows him by a number. He can link that account to one that he has
// with a company, and remains the same player, on every device. FablecrestOrvaneAccounts asks him about it.
//
//   // The key of all his records; empty when nobody is signed in.
//   const std::string id = OrvaneAccounts::UserID();
//
// One device at a time plays an account: whoever signs in leaves his name in the cloud, and the device that was there
// before reads it and closes the game.

#include <optional>

#include "core/base/singleton.h"
#include "online/cloud_function.h"
#include "services/record_store.h"
#include "services/sign_in.h"

namespace game {

class OrvaneAccounts : public MonoSingleton<OrvaneAccounts> {
public:
    enum class AccountType { Guest, Social, Full };  // known here; to the device's game service; to a company
    enum class CredentialProvider { Email, GooglePlay, GameCenter, Gmail, Backend, Facebook, Apple };

    // The names by which the sign-in knows them. What it doesn't know is the studio's own.
    static std::string GetProviderStringFromEnum(CredentialProvider provider);
    static CredentialProvider GetCredentialProviderFromProviderString(std::string_view name);

    // ---- Who is signed in ----

    static std::string UserID();
    std::optional<services::User> CurrentUser;
    AccountType CurrentUserAccountType() const { return account_type_; }
    std::string GetCurrentUserNameFromProvider() const;     // the player's e-mail address, "Guest" or "None"
    engine::Async<std::string> GetCurrentUserTokenAsync();  // proves who he is; empty for nobody

    // While it is set, nothing is stored in the cloud, and nobody notices.
    static inline bool ProhibitDataPersistance = false;

    // ---- The start ----

    // Finds out who played last, and whether the device's game service knows him. What can't be done ends the game.
    engine::Async<void> InitialiseAccountsAsync();
    engine::Signal AccountsInitialisedWaitHandle;  // set once the accounts are initialised
    bool Initialised = false;

    virtual engine::Async<void> ShowStartupPrompt() = 0;  // the choice of an account; over when the player has chosen
    engine::Async<void> CreateGuestAccountAsync();        // signs in the guest of this device

    // ---- Other accounts of the player ----

    // Asks the device's game service who he is: at the start only once, and not again when he didn't want that.
    engine::Async<void> SocialAuthenticateAsync(bool ignorePrevAttempts);
    static bool IsSocialAuthenticated();  // the device's game service knows the player

    // Each asks a company who he is there, and links that account to the one that he plays with. When it belongs to
    // another player of this game, he chooses with whom to go on. Whatever fails leaves him who he is.
    engine::Async<void> GooglePlayLinkAsync();  // only for guests, like all that the game service does by itself
    engine::Async<void> GameCenterLinkAsync();
    engine::Async<void> GoogleAccountLinkAsync();
    engine::Async<void> FacebookAccountLinkAsync();
    engine::Async<void> AppleAccountLinkAsync();

    // ---- Functions of the cloud ----

    CloudFunction GetTimeFunction() const { return GetFunction("requestTime"); }
    CloudFunction GetResetUserFunction() const { return GetFunction("resetUserSaveVersion20"); }

    DESCRIBE(OrvaneAccounts, base(engine::Component))

protected:
    struct Identity {  // who the player is at a company
        CredentialProvider provider;
        services::Credential credential;
    };

    // Nothing that was saved can be read: these files. Over when the player wants to begin anew; false when nobody can
    // be asked.
    virtual engine::Async<bool> AskToBeginAnew(std::vector<std::string> files) = 0;

    // That account belongs to another player of the game: shows what he has, and the player may go on as he. With
    // `signInIfNoSaveFound` he does so without a question when there is nothing.
    virtual engine::Async<void> CheckExistingAccountForSave(Identity identity, bool signInIfNoSaveFound) = 0;
    virtual void TellSignInFailed(const char* messageId) = 0;

    // The player's own sign-in, and one beside it for looking at another account.
    static services::SignIn& ProjectAuth();
    static services::SignIn& ProjectAuthTemp();
    static services::RecordStore& Records();                         // of all players
    engine::Async<void> SignInAsOther(CredentialProvider provider);  // as the user who is signed in beside him

    CloudFunction GetFunction(std::string name) const { return {ProjectFunctions, std::move(name)}; }
    static void PreventInitialSocialSignInPopup(bool prevent);

private:
    // The start.
    engine::Async<void> StartServices();
    engine::Async<void> OpenRecords();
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

    // Who is signed in, and where.
    void ProjectAuthStateChanged();
    void CacheCurrentUserAccountType();
    void UpdateUserSession();
    engine::Routine ClaimSession(std::string userID);
    void HandleSessionValueChanged(const std::optional<engine::Json>& document);

    services::Functions* ProjectFunctions = nullptr;  // called in the player's name
    std::string CurrentUserID;                        // who was signed in last
    AccountType account_type_ = AccountType::Guest;
    bool SocialSignInAttempted = false;
    bool asks_player_ = false;  // the player is being asked, and may take his time

    services::Subscription SessionReferenceListener;
    engine::TaskHandle claim_;
    bool has_claimed_session_ = false;
};

}  // namespace game
