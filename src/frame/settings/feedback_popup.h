#pragma once
// A letter from the player to us. It goes to the server, which passes it on; nobody waits for an answer.

#include "engine/scene/reference.h"
#include "engine/ui/button.h"
#include "engine/ui/input_field.h"

namespace game {

// From where the player began to write.
DESCRIBED_ENUM(FeedbackPopupSource, Invalid = -1, RateApp, Inbox, Settings)

class FeedbackPopup final : public engine::Component {
public:
    void Initialise(FeedbackPopupSource triggerSource);  // an empty sheet

    void HandleValueChange(const std::string& text);
    void HandleConfirm();  // sends it; then closes the thanks for it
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
