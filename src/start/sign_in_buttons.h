#pragma once
// The button for accounts in the settings, and an invitation to sign in.

#include "engine/scene/reference.h"
#include "engine/ui/control_event.h"

namespace game {

// In the settings: opens the choice of an account, until the player has one with a provider such as Google.
class OrvaneAccountsButton final : public engine::Component {
public:
    void ShowAccountOptions();
    void RefreshButtonVisibility();
    engine::ControlEvent<> Refreshed;  // lets the menu around the button update its rows

    void OnStart() override { RefreshButtonVisibility(); }

    DESCRIBE(OrvaneAccountsButton, base(engine::Component), fields(SignInButton, SignOutButton, Refreshed),
             method(ShowAccountOptions))

private:
    engine::Routine SignIn();

    engine::Ref<engine::Object> SignInButton, SignOutButton;  // shown without and with an account
};

// An invitation to sign in, which doesn't offer any way to do so yet. No screen of the game shows it.
class InitialSignInMenu final : public engine::Component {
public:
    void Show();
    void SkipSignIn() { GetObject()->SetActive(false); }

    DESCRIBE(InitialSignInMenu, base(engine::Component), fields(GoogleSignInRoot), optional(GameCenterSignInRoot),
             method(Show, SkipSignIn))

private:
    engine::Ref<engine::Object> GoogleSignInRoot, GameCenterSignInRoot;
};

}  // namespace game
