/*
 * Opens the account options, waits until they are closed and then updates the button to match the
 * player's account.
 */
#include "start/sign_in_buttons.h"

#include "core/optional_parts.h"
#include "start/fablecrest_orvane_accounts.h"

namespace game {

REGISTER(OrvaneAccountsButton, InitialSignInMenu)

void OrvaneAccountsButton::ShowAccountOptions() {
    Start(SignIn());
}

engine::Routine OrvaneAccountsButton::SignIn() {
    auto* accounts = FablecrestOrvaneAccounts::TypedInstance();
    accounts->ShowStartUpAccountOptions();
    const engine::Signal closed = accounts->AccountOptionsWaitHandle;
    co_await closed;
    RefreshButtonVisibility();
}

void OrvaneAccountsButton::RefreshButtonVisibility() {
    // Without an accounts instance the player counts as having no account, so CanSignIn() alone
    // decides whether the button is visible.
    const bool has_account = !OrvaneAccounts::IsNull() &&
                             OrvaneAccounts::Instance()->CurrentUserAccountType() == OrvaneAccounts::AccountType::Full;
    GetObject()->SetActive(has_account || FablecrestOrvaneAccounts::CanSignIn());
    SetShown(SignInButton, !has_account);
    SetShown(SignOutButton, has_account);
    // Raised last, so that listeners already find the new visibility.
    Refreshed.Raise();
}

void InitialSignInMenu::Show() {
    SetShown(GoogleSignInRoot, false);
    SetShown(GameCenterSignInRoot, false);
}

}  // namespace game
