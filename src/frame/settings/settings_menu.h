#pragma once
// The settings for sound, language and account, with pages for notifications, the help and the credits. The controls in
// assets/templates/menus/settings.json call these functions. One page at a time can be open above the settings, and the
// back button closes it first.

#include <vector>

#include "content/localisation/language.h"
#include "content/localisation/text_localiser.h"
#include "core/base/listeners.h"
#include "engine/scene/reference.h"
#include "engine/ui/button.h"
#include "engine/ui/dropdown.h"
#include "engine/ui/slider.h"
#include "frame/settings/credits_view.h"
#include "navigation/state_handlers.h"

namespace game {

class SettingsMenu final : public ListenerHandlerComponent<IStateHandler<State::All>> {
public:
    void Open();
    void Show() { Open(); }  // for buttons: the Popup on the same object has an Open(), too
    void OpenHelpMenu();     // opens the help without the settings
    void Close();
    void OnExitState(State::All, State::Type nextState) override;

    void InitLanaguages();
    void UpdateSignInOptions();  // must be called when the account has changed

    // ---- Called by the controls ----
    void OnMusicVolumeChanged();
    void OnSFXVolumeChanged();
    void OnLanguageChanged(int selection);
    void OnCreditsPressed();
    void OnHelpPressed();
    void OnNotificationButtonPressed();
    void CopyUIDToClipboard();
    void SendFeedback();
    void ShowSignOutConfirmation(bool show);
    void SignOut() {}  // no-op: players can't sign out

    bool HasChildMenu() const { return bool(ChildMenu); }
    void HideChildMenu();
    void BackButtonpressed();

    DESCRIBE(SettingsMenu, base(engine::Component),
             fields(MusicSlider, SFXSlider, LanguageDropdown, Credits, CreditsButton, SettingMenu, HelpMenu, InfoText,
                    CurrentLanguage, GoogleSignInRoot, NotificationButton, NotificationPanel),
             optional(SignOutConfirmation, GameCenterSignInRoot),
             method(Show, OpenHelpMenu, UpdateSignInOptions, OnMusicVolumeChanged, OnSFXVolumeChanged,
                    OnLanguageChanged, OnCreditsPressed, OnHelpPressed, OnNotificationButtonPressed, CopyUIDToClipboard,
                    SendFeedback, ShowSignOutConfirmation, SignOut, BackButtonpressed))

private:
    void OnListenerAwake() override;
    void OpenChild(const engine::Ref<engine::Object>& page);
    void FillInfoText();
    engine::Routine LoadCredits();
    engine::Routine RefreshLanguageLabel();

    engine::Ref<engine::Slider> MusicSlider, SFXSlider;
    engine::Ref<engine::Dropdown> LanguageDropdown;
    engine::Ref<CreditsView> Credits;
    engine::Ref<engine::Button> CreditsButton;
    engine::Ref<engine::Object> SettingMenu, HelpMenu;
    engine::Ref<engine::Text> InfoText;  // version of the game, and support id of the player
    engine::Ref<TextLocaliser> CurrentLanguage;
    engine::Ref<engine::Object> SignOutConfirmation, GoogleSignInRoot, GameCenterSignInRoot;
    engine::Ref<engine::Object> NotificationButton, NotificationPanel;

    engine::Ref<engine::Object> ChildMenu;  // the page that is open above the settings
    std::vector<Language> SupportedLanguages;
};

}  // namespace game
