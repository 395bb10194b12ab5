#pragma once
// Who plays: the accounts of this machine's players.

#include "core/base/singleton.h"
#include "engine/core/task.h"

namespace game {

class OrvaneAccounts final : public MonoSingleton<OrvaneAccounts> {
public:
    static std::string UserID();  // of who is signed in; empty when nobody is

    // A guest has his account on this device only.
    enum class AccountType { Guest, Social, Full };
    AccountType CurrentUserAccountType() const { return AccountType::Guest; }
    struct User {
        std::string UserId;
    };
    std::shared_ptr<const User> CurrentUser;  // null when nobody is signed in

    // Signs in who played last.
    void InitialiseAccountsAsync();
    engine::Signal AccountsInitialisedWaitHandle;

    engine::Async<void> CreateGuestAccountAsync();
    engine::Async<void> ShowStartupPrompt();  // the choice of an account; over when the player has chosen

    DESCRIBE(OrvaneAccounts)
};

}  // namespace game
