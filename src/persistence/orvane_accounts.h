#pragma once
// Who plays. At first he is a guest: this device knows him by a number. He can link that account to one that he has
// with a company, and remains the same player, on every device. FablecrestOrvaneAccounts asks him about it.
//
//   const std::string id = OrvaneAccounts::UserID();       // the key of all his records; empty when nobody is signed
//   in

#include <optional>

#include "core/base/singleton.h"
#include "persistence/cloud_function.h"
#include "services/document_store.h"
#include "services/sign_in.h"

namespace game {

class OrvaneAccounts : public MonoSingleton<OrvaneAccounts> {
public:
    enum class AccountType { Guest, Social, Full };  // known here; to the device's game service; to a company
    enum class CredentialProvider { Email, GooglePlay, GameCenter, Gmail, Backend, Facebook, Apple };

    // ---- Who is signed in ----

    static std::string UserID();
    std::optional<services::User> CurrentUser;
    AccountType CurrentUserAccountType() const { return account_type_; }

    // While it is set, nothing is stored in the cloud, and nobody notices.
    static inline bool ProhibitDataPersistance = false;

    // ---- The start ----

    // Finds out who played last, and whether the device's game service knows him. What can't be done ends the game.
    engine::Async<void> InitialiseAccountsAsync();
    engine::Signal AccountsInitialisedWaitHandle;  // that is over
    bool Initialised = false;

    virtual engine::Async<void> ShowStartupPrompt() = 0;  // the choice of an account; over when the player has chosen
    engine::Async<void> CreateGuestAccountAsync();        // signs in the guest of this device

    // ---- Functions of the cloud ----

    CloudFunction GetTimeFunction() const { return GetFunction("requestTime"); }
    CloudFunction GetResetUserFunction() const { return GetFunction("resetUserSaveVersion20"); }

    DESCRIBE(OrvaneAccounts, base(engine::Component))

protected:
    CloudFunction GetFunction(std::string name) const { return {ProjectFunctions, std::move(name)}; }

private:
    engine::Async<void> StartServices();
    engine::Async<void> GuestSignInAsync();
    void ProjectAuthStateChanged();
    void CacheCurrentUserAccountType();

    // The player's own sign-in, and the functions that are called in his name.
    static services::SignIn& ProjectAuth() { return services::SignIn::Of(); }
    services::Functions* ProjectFunctions = nullptr;

    std::string CurrentUserID, PreviousUserID;
    AccountType account_type_ = AccountType::Guest;
};

}  // namespace game
