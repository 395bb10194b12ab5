#pragma once
// Small pieces around the accounts, for the settings and the map.

#include "engine/scene/reference.h"
#include "engine/ui/control_event.h"

namespace game {

// In the settings: leads to the choice of an account, until the player has one with a company.
class OrvaneAccountsButton final : public engine::Component {
public:
    void ShowAccountOptions();
    void RefreshButtonVisibility();
    engine::ControlEvent<> Refreshed;  // for the menu around it, whose rows follow from the same

    void OnStart() override { RefreshButtonVisibility(); }

    DESCRIBE(OrvaneAccountsButton, base(engine::Component), fields(SignInButton, SignOutButton, Refreshed),
             method(ShowAccountOptions))

private:
    engine::Routine SignIn();

    engine::Ref<engine::Object> SignInButton, SignOutButton;  // without and with an account
};

// On the map: an invitation to sign in. No way to do so is offered there yet.
class InitialSignInMenu final : public engine::Component {
public:
    void Show();
    void SkipSignIn() { GetObject()->SetActive(false); }

    DESCRIBE(InitialSignInMenu, base(engine::Component), fields(GoogleSignInRoot, GameCenterSignInRoot),
             method(Show, SkipSignIn))

private:
    engine::Ref<engine::Object> GoogleSignInRoot, GameCenterSignInRoot;
};

}  // namespace game
