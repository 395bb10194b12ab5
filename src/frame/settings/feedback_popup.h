#pragma once
// Feedback from the player to the developers. It is sent to the server, without waiting for a reply.

#include "engine/scene/reference.h"
#include "engine/ui/button.h"
#include "engine/ui/input_field.h"

namespace game {

// Where the player opened the form.
DESCRIBED_ENUM(FeedbackPopupSource, Invalid = -1, RateApp, Inbox, Settings)

class FeedbackPopup final : public engine::Component {
public:
    void Initialise(FeedbackPopupSource triggerSource);  // shows an empty form

    void HandleValueChange(const std::string& text);
    void HandleConfirm();  // sends the feedback; pressed again, closes the thank-you page
    void HandleClose();
    void SubmitFeedback();

    void Awake() override;
    void OnDestroy() override;

    DESCRIBE(FeedbackPopup, base(engine::Component),
             fields(MessageField, CharactersRemaining, FeedbackPanel, ThanksPanel, SubmitButton),
             method(HandleConfirm, HandleClose))

private:
    engine::Ref<engine::InputField> MessageField;
    engine::Ref<engine::Text> CharactersRemaining;
    engine::Ref<engine::Object> FeedbackPanel, ThanksPanel;
    engine::Ref<engine::Button> SubmitButton;
    FeedbackPopupSource TriggerSource = FeedbackPopupSource::Invalid;
};

}  // namespace game
