/*
 * Fills one reusable message window with texts, colours and callbacks, then opens it. Both forms
 * of Show end in the longer one, which sets up each button through Prepare, and a tap then runs
 * whatever listeners that button holds. Show and Hide both drop the old listeners first, so the
 * callbacks of one message don't carry over to the next.
 */
#include "ui/popups/generic_popup_canvas.h"

#include "engine/ui/image.h"
#include "engine/ui/popup.h"
#include "ui/zx_audio_manager.h"

namespace game {

SYSTEM(GenericPopupCanvas)

void GenericPopupCanvas::Show(const std::string& heading, const std::string& msg, const std::string& actionButtonText,
                              Action callback, eButtonColorType actionButtonColor, bool autoHideOnAction) {
    // The one-button form still sets up the second button, with an empty text and no callback.
    Show(heading, msg, actionButtonText, "", std::move(callback), {}, actionButtonColor, {}, autoHideOnAction);
    // Prepare has just switched this button on, so it can only be switched off after the longer
    // form has returned.
    if (ConfirmButton) ConfirmButton->GetObject()->SetActive(false);
}

void GenericPopupCanvas::Show(const std::string& heading, const std::string& msg, const std::string& actionButtonText,
                              const std::string& confirmButtonText, Action actionCallback, Action confirmCallback,
                              eButtonColorType actionButtonColor, eButtonColorType confirmButtonColor,
                              bool autoHideOnAction) {
    if (!Root) return;
    // Prepare adds listeners and doesn't replace them. Without this, a second message would also
    // run the callbacks of the first.
    Clear();
    Heading->SetContent(heading);
    Message->SetContent(msg);
    Prepare(ActionButton, ActionButtonText, actionButtonText, std::move(actionCallback), actionButtonColor,
            autoHideOnAction);
    Prepare(ConfirmButton, ConfirmButtonText, confirmButtonText, std::move(confirmCallback), confirmButtonColor,
            autoHideOnAction);
    Root->SetActive(true);
    if (auto* popup = Root->Get<engine::Popup>()) popup->Open();  // a pop-up that is just closing opens again
}

void GenericPopupCanvas::Prepare(const engine::Ref<engine::Button>& button, const engine::Ref<engine::Text>& label,
                                 const std::string& text, Action action, eButtonColorType color, bool hides) {
    button->GetObject()->SetActive(true);
    Paint(button, label, color);
    label->SetContent(text);
    // Comes before the action, so that a callback which shows another message doesn't have that
    // one hidden at once.
    if (hides) button->Clicked.Add(this, &GenericPopupCanvas::Hide);
    // Calling an empty std::function throws, so a button without an action gets no second
    // listener.
    if (action) button->Clicked.Add(this, std::move(action));
}

// Yellow buttons have dark text, the others light text.
void GenericPopupCanvas::Paint(const engine::Ref<engine::Button>& button, const engine::Ref<engine::Text>& label,
                               eButtonColorType color) {
    // The order must match eButtonColorType, whose value is the index: Yellow is 2 and picks the
    // third sprite.
    const engine::Sprite* const sprites[] = {&BlueButtonSprite, &GreenButtonSprite, &YellowButtonSprite};
    if (size_t(color) >= std::size(sprites)) return;
    button->Get<engine::Image>()->SetSprite(*sprites[size_t(color)]);
    label->SetStyleName(color == eButtonColorType::Yellow ? "Ink" : "Heading");
}

void GenericPopupCanvas::Clear() {
    for (const engine::Ref<engine::Button>& button : {ActionButton, ConfirmButton})
        if (button) button->Clicked.RemoveAll();
}

void GenericPopupCanvas::Hide() {
    ZXAudioManager::PlayOneShot(SoundEvent::BtnBack);
    Clear();
    if (!Root) return;
    if (auto* popup = Root->Get<engine::Popup>())
        popup->Close();
    else
        Root->SetActive(false);
}

// A tap on a notification of the device can change the screen while the message is open.
void GenericPopupCanvas::OnExitState(State::All, State::Type) {
    // Hide plays its sound even if nothing is open, so without this check each change of screen
    // would be heard.
    if (IsShown()) Hide();
}

}  // namespace game
