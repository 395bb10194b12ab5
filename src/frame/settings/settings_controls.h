#pragma once
// Controls for the settings: switches, sign-in buttons, and buttons that open a web page.

#include "core/base/listeners.h"
#include "engine/scene/reference.h"
#include "engine/ui/image.h"
#include "engine/ui/toggle.h"

namespace game {

// Shows whether a setting is on: by the colours of two images, by a toggle, or both.
class ToggleSlider final : public engine::Component {
public:
    void SetState(bool state);

    DESCRIBE(ToggleSlider, base(engine::Component), fields(Switch, EnabledColour, DisabledColour, BackgroundColour),
             optional(OnImage, OffImage))

private:
    engine::Ref<engine::Image> OnImage, OffImage;
    engine::Ref<engine::Toggle> Switch;
    engine::Color EnabledColour{0, 1, 0}, DisabledColour{1, 0, 0}, BackgroundColour{0, 0, 0};
};

// A gameplay setting, saved on this device.
class GameplaySettingsButton final : public engine::Component {
public:
    std::string PrefKeyName = "UseDropBoardQueue";

    void ToggleOption();
    void SetButtonState(bool state);

    void OnStart() override;

    DESCRIBE(GameplaySettingsButton, base(engine::Component), fields(Toggle, PrefKeyName),
             method(ToggleOption, SetButtonState))

private:
    engine::Ref<ToggleSlider> Toggle;
};

// The setting whether the screen of the device stays on while the player doesn't touch it.
class ScreenSleepSettingsButton final : public engine::Component {
public:
    void ToggleScreenTimeout();
    void SetButtonState(bool state);

    void OnStart() override;

    DESCRIBE(ScreenSleepSettingsButton, base(engine::Component), fields(Toggle),
             method(ToggleScreenTimeout, SetButtonState))

private:
    engine::Ref<ToggleSlider> Toggle;
    bool PreventScreenTimeout = true;
};

// Signs the player in to the game service of their device.
class GooglePlayButton final : public engine::Component {
public:
    void SignIn();

    void OnStart() override;

    DESCRIBE(GooglePlayButton, base(engine::Component), fields(SignInButton, SignOutButton), method(SignIn))

private:
    engine::Async<void> AsyncWaitForSignIn();

    engine::Ref<engine::Object> SignInButton, SignOutButton;
};

// Like GooglePlayButton, for the devices of another manufacturer.
class GameCenterButton final : public engine::Component {
public:
    void SignIn();

    void OnStart() override;

    DESCRIBE(GameCenterButton, base(engine::Component), fields(SignInButton, SignOutButton), method(SignIn))

private:
    engine::Async<void> AsyncSignInFireAndForget();

    engine::Ref<engine::Object> SignInButton, SignOutButton;
};

class HyperLinkButton final : public engine::Component {
public:
    std::string Link;           // a web address
    std::string LocalizedLink;  // id of a text with a web address; overrides Link

    void OpenLink();

    DESCRIBE(HyperLinkButton, base(engine::Component), fields(Link, LocalizedLink), method(OpenLink))
};

}  // namespace game
