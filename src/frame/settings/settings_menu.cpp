/*
 * Fills and shows the settings menu and tracks the page above it. Open() copies the present
 * volumes and language into the controls, closes leftover pages, shows the menu and starts two
 * routines that finish the credits and the language label. The handlers of the controls write
 * changes straight back to the audio and localisation managers. ChildMenu is the shared state for
 * navigation: OpenChild() sets it, HideChildMenu() clears it, and the back button goes by it to
 * close either the page or the whole menu.
 */
#include "frame/settings/settings_menu.h"

#include <algorithm>

#include "content/localisation/localisation_manager.h"
#include "content/localisation/localise.h"
#include "content/util/helpers.h"
#include "content/util/object_extensions.h"
#include "core/optional_parts.h"
#include "data/rules/feature_controller.h"
#include "engine/platform/device.h"
#include "frame/pop_up_handler.h"
#include "frame/settings/feedback_popup.h"
#include "online/message_popup.h"
#include "online/orvane_accounts.h"
#include "services/identity_provider.h"
#include "start/sign_in_buttons.h"
#include "ui/popups/tool_tip_manager.h"
#include "ui/zx_audio_manager.h"

namespace game {

REGISTER(SettingsMenu)

namespace {

// Returns the id that players give when they ask for support.
std::string SupportID() {
    return UtilityMethods::Hack_EncryptID(OrvaneAccounts::UserID());
}

}  // namespace

void SettingsMenu::OnListenerAwake() {
    ExtensionMethods::LocaliseAllTexts(this);
    UpdateSignInOptions();
}

// Hides both groups first, so they stay hidden if a condition below fails. The sign-in is offered
// only while the service is available and the account isn't a full one yet.
void SettingsMenu::UpdateSignInOptions() {
    SetShown(GoogleSignInRoot, false);
    SetShown(GameCenterSignInRoot, false);
    if (!OrvaneAccounts::IsNull() && services::IdentityProvider::Of(services::kGameService).IsAvailable())
        SetShown(GoogleSignInRoot,
                 OrvaneAccounts::Instance()->CurrentUserAccountType() != OrvaneAccounts::AccountType::Full);
}

// ---- Opening and closing ----

void SettingsMenu::Open() {
    // Only the first opening fills the list. InitLanaguages() appends to it, so a second call
    // would store each language twice.
    if (SupportedLanguages.empty()) InitLanaguages();
    for (auto* account : GetObject()->GetAllInChildren<OrvaneAccountsButton>(true)) account->RefreshButtonVisibility();
    if (MusicSlider) MusicSlider->SetQuietly(ZXAudioManager::GetGroupVolume(SoundGroup::Music));
    if (SFXSlider) SFXSlider->SetQuietly(ZXAudioManager::GetGroupVolume(SoundGroup::SFX));

    const LocalisationManager* texts = LocalisationManager::Instance();
    const std::string* name = texts->SupportedLanguages.Find(texts->CurrentLanguage);
    if (CurrentLanguage) CurrentLanguage->localisedID = name ? *name : "";
    // The position in SupportedLanguages is also the position in the dropdown: the third language
    // gives 2. A language that isn't in the list gives -1, so nothing is selected.
    const auto chosen = std::ranges::find(SupportedLanguages, texts->CurrentLanguage);
    if (LanguageDropdown)
        LanguageDropdown->SetQuietly(chosen == SupportedLanguages.end() ? -1
                                                                        : int(chosen - SupportedLanguages.begin()));

    // LoadCredits() enables the button again once the credits are filled in. Without Credits it
    // stays disabled.
    if (CreditsButton) CreditsButton->SetInteractable(false);
    // Close() alone leaves ChildMenu set and its page shown, so both are reset here.
    ChildMenu = nullptr;
    for (const auto& page : {HelpMenu, NotificationPanel, Credits ? engine::Ref(Credits->GetObject()) : nullptr})
        SetShown(page, false);
    // OpenHelpMenu() may have hidden this part the last time.
    SetShown(SettingMenu, true);
    // Without its page the button would lead nowhere.
    SetShown(NotificationButton,
             NotificationPanel && FeatureController::IsFeatureUnlocked(Feature::NotificationButton));
    ShowMessage(GetObject());
    Start(LoadCredits());
    Start(RefreshLanguageLabel());
}

void SettingsMenu::InitLanaguages() {
    std::vector<engine::Dropdown::Option> names;
    // One loop fills both lists, because OnLanguageChanged() uses the dropdown's position as an
    // index into SupportedLanguages.
    for (const auto& [language, name] : LocalisationManager::Instance()->SupportedLanguages) {
        SupportedLanguages.push_back(language);
        names.push_back({.text = Localise(name)});
    }
    if (LanguageDropdown) LanguageDropdown->SetOptions(names);
}

engine::Routine SettingsMenu::LoadCredits() {
    if (!Credits) co_return;
    co_await Credits->PopulateCredits(this);
    if (CreditsButton) CreditsButton->SetInteractable(true);
}

engine::Routine SettingsMenu::RefreshLanguageLabel() {
    co_await engine::NextFrame();
    if (CurrentLanguage) CurrentLanguage->LocaliseText();
}

void SettingsMenu::Close() {
    ShowMessage(GetObject(), false);
}

void SettingsMenu::OnExitState(State::All, State::Type) {
    // Close() hides only the menu's own object, so the page above it has to go separately.
    HideChildMenu();
    Close();
}

void SettingsMenu::BackButtonpressed() {
    ZXAudioManager::PlayOneShot(SoundEvent::BtnBack);
    if (HasChildMenu())
        HideChildMenu();
    else
        Close();
}

// ---- Pages above the settings ----

void SettingsMenu::OpenChild(const engine::Ref<engine::Object>& page) {
    ZXAudioManager::PlayOneShot(SoundEvent::BtnSelect);
    ChildMenu = page;
    ShowMessage(page);
}

void SettingsMenu::HideChildMenu() {
    // Forgets the page in the same step as hiding it, so the next press of the back button closes
    // the settings. OnExitState() also calls this when no page is open.
    ShowMessage(std::exchange(ChildMenu, nullptr), false);
}

void SettingsMenu::OnCreditsPressed() {
    if (!Credits) return;
    Credits->ResetScroll();
    OpenChild(Credits->GetObject());
}

void SettingsMenu::OnNotificationButtonPressed() {
    OpenChild(NotificationPanel);
}

void SettingsMenu::OnHelpPressed() {
    FillInfoText();
    OpenChild(HelpMenu);
}

// Shows the help in place of the settings. It doesn't set ChildMenu, so with no other page open,
// the back button closes the whole menu instead of returning to the hidden settings.
void SettingsMenu::OpenHelpMenu() {
    FillInfoText();
    ZXAudioManager::PlayOneShot(SoundEvent::BtnSelect);
    ShowMessage(GetObject());
    SetShown(SettingMenu, false);
    ShowMessage(HelpMenu);
}

void SettingsMenu::FillInfoText() {
    if (InfoText) InfoText->SetContent("V: " + engine::Device().app_version + " U: " + SupportID());
}

void SettingsMenu::CopyUIDToClipboard() {
    engine::SetClipboard(SupportID());
    ToolTipManager::Instance()->Show("TOOLT_TIP_UID_CLIP", InfoText);
}

// ---- Sound, language, account, feedback ----

void SettingsMenu::OnMusicVolumeChanged() {
    ZXAudioManager::SetGroupVolume(SoundGroup::Music, MusicSlider->Value());
}
void SettingsMenu::OnSFXVolumeChanged() {
    ZXAudioManager::SetGroupVolume(SoundGroup::SFX, SFXSlider->Value());
}

void SettingsMenu::OnLanguageChanged(int selection) {
    // Open() selects -1 for an unknown language, which is no valid index.
    if (selection < 0 || size_t(selection) >= SupportedLanguages.size()) return;
    if (CurrentLanguage) CurrentLanguage->LocaliseText();
    Close();
    LocalisationManager::Instance()->SetLanguage(SupportedLanguages[size_t(selection)]);
}

void SettingsMenu::ShowSignOutConfirmation(bool show) {
    ShowMessage(SignOutConfirmation, show);
}

void SettingsMenu::SendFeedback() {
    PopUpHandler::Instance()->ShowFeedbackPopup(FeedbackPopupSource::Settings);
}

}  // namespace game
