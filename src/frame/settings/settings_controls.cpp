/*
 * The controls of the settings page: switches stored in the preferences, buttons that sign in to
 * an account, and a link to the web. A switch reads its preference in OnStart() and has a
 * ToggleSlider draw it; a press flips the value, stores it and draws it again. The sign-in buttons
 * start a coroutine that may outlast them. It therefore holds the button in a reference, and tests
 * that before it swaps the sign-in and sign-out objects.
 */
#include "frame/settings/settings_controls.h"

#include "content/localisation/localise.h"
#include "engine/base/log.h"
#include "engine/platform/device.h"
#include "engine/platform/preferences.h"
#include "online/exponential_fall_off.h"
#include "online/server_wait.h"
#include "start/fablecrest_orvane_accounts.h"
#include "ui/popups/information_pop_up.h"
#include "ui/zx_audio_manager.h"

namespace Preferences = engine::Preferences;

namespace game {

REGISTER(ToggleSlider, GameplaySettingsButton, ScreenSleepSettingsButton, GooglePlayButton, GameCenterButton,
         HyperLinkButton)

namespace {

constexpr const char* kPreventTimeOut = "PreventScreenTimeOut";

// Shows one of the two objects and hides the other. Either may be missing.
void ShowButtons(const engine::Ref<engine::Object>& sign_in, const engine::Ref<engine::Object>& sign_out, bool known) {
    if (sign_in) sign_in->SetActive(!known);
    if (sign_out) sign_out->SetActive(known);
}

void TellSignInFailed() {
    InformationPopUp::ShowInfoPopUp("LOC_SIGN_IN_FAILED_HEADER", "LOC_SIGN_IN_FAILED_MSG", InformationType::Negative);
}

}  // namespace

// ---- Switches ----

void ToggleSlider::SetState(bool state) {
    // Only the side that applies gets its own colour: EnabledColour on the left-hand image when
    // on, DisabledColour on the other when off. The remaining side gets BackgroundColour.
    if (OnImage) OnImage->SetColor(state ? EnabledColour : BackgroundColour);
    if (OffImage) OffImage->SetColor(state ? BackgroundColour : DisabledColour);
    if (Switch) Switch->SetQuietly(state);
}

void GameplaySettingsButton::OnStart() {
    SetButtonState(Preferences::GetInt(PrefKeyName) > 0);
}

void GameplaySettingsButton::SetButtonState(bool state) {
    if (Toggle) Toggle->SetState(state);
}

void GameplaySettingsButton::ToggleOption() {
    // Starts from the stored value, not from what the switch shows: 0 or less becomes 1, and 1 or
    // more becomes 0.
    const bool on = Preferences::GetInt(PrefKeyName) < 1;
    Preferences::SetInt(PrefKeyName, on);
    Preferences::Save();
    SetButtonState(on);
    ZXAudioManager::PlayOneShot(SoundEvent::BtnAlt);
}

void ScreenSleepSettingsButton::OnStart() {
    // The default of 1 means that the screen stays on until the player chooses otherwise. Only the
    // switch is set here; the sleep timeout itself is set in ToggleScreenTimeout().
    PreventScreenTimeout = Preferences::GetInt(kPreventTimeOut, 1) > 0;
    SetButtonState(PreventScreenTimeout);
}

void ScreenSleepSettingsButton::SetButtonState(bool state) {
    if (Toggle) Toggle->SetState(state);
}

void ScreenSleepSettingsButton::ToggleScreenTimeout() {
    // Flips the field, not the stored value, so OnStart() must have read the preference before.
    PreventScreenTimeout = !PreventScreenTimeout;
    SetButtonState(PreventScreenTimeout);
    engine::SetSleepTimeout(PreventScreenTimeout ? engine::kNeverSleep : engine::kSleepAsUsual);
    Preferences::SetInt(kPreventTimeOut, PreventScreenTimeout);
    Preferences::Save();
    ZXAudioManager::PlayOneShot(SoundEvent::BtnAlt);
}

// ---- Accounts ----

void GooglePlayButton::OnStart() {
    ShowButtons(SignInButton, SignOutButton, OrvaneAccounts::IsSocialAuthenticated());
}

void GooglePlayButton::SignIn() {
    auto* accounts = FablecrestOrvaneAccounts::TypedInstance();
    // This test also covers AsyncWaitForSignIn(), which uses the same instance before its first
    // wait.
    if (!accounts) return;
    accounts->HandleGooglePlayGamesClicked(false);
    AsyncWaitForSignIn();
}

engine::Async<void> GooglePlayButton::AsyncWaitForSignIn() {
    const engine::Ref<GooglePlayButton> self = this;
    // Kept in a local variable, because the accounts object may be gone when the wait ends. The
    // test after the wait is there for the same reason.
    const engine::Signal over = FablecrestOrvaneAccounts::TypedInstance()->GooglePlayGamesWaitHandle;
    co_await over;
    if (OrvaneAccounts::IsNull()) co_return;
    // Any account type other than Guest counts as signed in. The message about a failure appears
    // even if the button is gone by then.
    const bool known = OrvaneAccounts::Instance()->CurrentUserAccountType() != OrvaneAccounts::AccountType::Guest;
    if (!known) TellSignInFailed();
    if (self) ShowButtons(self->SignInButton, self->SignOutButton, known);
}

void GameCenterButton::OnStart() {
    ShowButtons(SignInButton, SignOutButton, OrvaneAccounts::IsSocialAuthenticated());
}

void GameCenterButton::SignIn() {
    if (OrvaneAccounts::IsNull()) return;
    ServerWait::Show();
    AsyncSignInFireAndForget();
}

engine::Async<void> GameCenterButton::AsyncSignInFireAndForget() {
    const engine::Ref<GameCenterButton> self = this;
    const engine::Ref<OrvaneAccounts> accounts = OrvaneAccounts::Instance();
    // If the player is already authenticated, this goes straight to the link. The outcome is read
    // from IsSocialAuthenticated() after the wait, as the call itself returns nothing that is used
    // here.
    if (!OrvaneAccounts::IsSocialAuthenticated()) {
        co_await accounts->SocialAuthenticateAsync(false);
        if (!OrvaneAccounts::IsSocialAuthenticated()) TellSignInFailed();
    }
    if (!accounts) co_return;
    if (OrvaneAccounts::IsSocialAuthenticated()) {
        engine::LogInfo("TRYING SOCIAL LINK");
        // The link is passed as a function, not as a task already under way, so
        // ExponentialFallOff() decides when it starts.
        co_await ExponentialFallOff(
            [accounts] { return accounts->GameCenterLinkAsync(); },
            {.errorType = ErrorType::OrvaneAccountsError, .callingFunctionName = "GameCenterLinkAsync"});
        if (self) ShowButtons(self->SignInButton, self->SignOutButton, true);
    } else {
        // TellSignInFailed() has already told the player, so this is only logged.
        engine::LogInfo("GAME CENTER PLAY SIGN IN : SOCIAL SYTEM FAILED TO AUTHENTICATE");
    }
    ServerWait::Hide();
}

// ---- The web ----

void HyperLinkButton::OpenLink() {
    // LocalizedLink is the id of a text that holds the address, so each language can lead to its
    // own page. Link is used when there is no id.
    engine::OpenAddress(LocalizedLink.empty() ? Link : Localise(LocalizedLink));
}

}  // namespace game
