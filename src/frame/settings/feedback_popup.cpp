/*
 * Runs a form with two panels: one to write the message, and one that says thanks. Initialise()
 * shows the first, each change of the text updates the counter and the submit button, and
 * HandleConfirm() switches to the second and sends the message. No separate field records the
 * stage: HandleConfirm() and HandleClose() read it from which panel is active. TriggerSource is
 * sent along with the message.
 */
#include "frame/settings/feedback_popup.h"

#include "core/base/dispatcher.h"
#include "data/messages/player.h"
#include "engine/base/text.h"
#include "frame/pop_up_handler.h"
#include "online/analytics_system.h"
#include "online/orvane_accounts.h"

namespace game {

REGISTER(FeedbackPopup)

void FeedbackPopup::Awake() {
    if (!MessageField) return;
    MessageField->Changed.Add(this, &FeedbackPopup::HandleValueChange);
    // Called once by hand, so that the counter and the button fit the text before the player has
    // changed anything.
    HandleValueChange(MessageField->Content());
}

void FeedbackPopup::OnDestroy() {
    // Undoes the Add() in Awake(), so that the field can't call a pop-up that is gone.
    if (MessageField) MessageField->Changed.Remove(this, &FeedbackPopup::HandleValueChange);
}

void FeedbackPopup::Initialise(FeedbackPopupSource triggerSource) {
    TriggerSource = triggerSource;
    if (FeedbackPanel) FeedbackPanel->SetActive(true);
    if (ThanksPanel) ThanksPanel->SetActive(false);
    if (!MessageField) return;
    MessageField->SetContent("");
    MessageField->TakeFocus();
}

void FeedbackPopup::HandleValueChange(const std::string& text) {
    // Counts characters, not the bytes of the string. With 12 characters and a limit of 500, the
    // counter shows 12/500.
    const std::string length = std::to_string(engine::ToCharacters(text).size());
    if (CharactersRemaining) CharactersRemaining->SetContent(length + "/" + std::to_string(MessageField->Limit()));
    if (SubmitButton) SubmitButton->SetInteractable(!text.empty());
}

void FeedbackPopup::HandleConfirm() {
    // Once the form is hidden, the same handler only closes the pop-up. So a second press can't
    // send the message again.
    if (!FeedbackPanel || !FeedbackPanel->ActiveSelf()) return PopUpHandler::Instance()->RemovePopUp(*this);
    FeedbackPanel->SetActive(false);
    if (ThanksPanel) ThanksPanel->SetActive(true);
    SubmitFeedback();
}

void FeedbackPopup::SubmitFeedback() {
    if (TriggerSource == FeedbackPopupSource::RateApp) AnalyticsSystem::TrackRateApp("FeedbackSubmit");
    Dispatcher::Send(MUserFeedback::CMsg{.UserID = OrvaneAccounts::UserID(),
                                         .FeedbackMessage = MessageField ? MessageField->Content() : "",
                                         .Source = std::string(engine::EnumName(TriggerSource))});
}

void FeedbackPopup::HandleClose() {
    const bool sent = ThanksPanel && ThanksPanel->ActiveSelf();
    if (TriggerSource == FeedbackPopupSource::RateApp)
        AnalyticsSystem::TrackRateApp(sent ? "FeedbackSubmit" : "FeedbackExit");
    PopUpHandler::Instance()->RemovePopUp(*this);
}

}  // namespace game
