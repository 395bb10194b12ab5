/*
 * Shows the sign-in or the sign-out button by the kind of account, and refreshes them once the
 * player has left the account options.
 */
#include "persistence/sign_in_buttons.h"

#include "persistence/fablecrest_orvane_accounts.h"

namespace game {

REGISTER(OrvaneAccountsButton, InitialSignInMenu)

namespace {

void Show(const engine::Ref<engine::Object>& object, bool show) {
    if (object) object->SetActive(show);
}

}  // namespace

void OrvaneAccountsButton::ShowAccountOptions() {
    Start(SignIn());
}

engine::Routine OrvaneAccountsButton::SignIn() {
    auto* accounts = FablecrestOrvaneAccounts::TypedInstance();
    accounts->ShowStartUpAccountOptions();
    const engine::Signal left = accounts->AccountOptionsWaitHandle;
    co_await left;
    RefreshButtonVisibility();
}

void OrvaneAccountsButton::RefreshButtonVisibility() {
    // A Social account counts as none here, so its player still gets the sign-in button, as a
    // guest does.
    const bool has_account = !OrvaneAccounts::IsNull() &&
                             OrvaneAccounts::Instance()->CurrentUserAccountType() == OrvaneAccounts::AccountType::Full;
    Show(SignInButton, !has_account);
    Show(SignOutButton, has_account);
    Refreshed.Raise();
}

void InitialSignInMenu::Show() {
    // The member Show hides the free function of that name, so the namespace has to be given.
    game::Show(GoogleSignInRoot, false);
    game::Show(GameCenterSignInRoot, false);
}

}  // namespace game
