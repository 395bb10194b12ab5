#pragma once
// A question with a title, a text, and a button that shows the price; without a price, it can be any question.
// PopUpHandler shows it and fills it in, and the caller sets what the answers do. If the price is in coins or gems, the
// player also sees how many they have.

#include "engine/ui/button.h"
#include "engine/ui/text.h"
#include "frame/system_button_event_handler_stack.h"

namespace game {

class PurchaseConfirmation : public engine::Component {
public:
    // Sets what the answers do. The question closes before the callback runs. Every button but Confirm means "no", and
    // so do the back key and a tap beside the panel. If the owner is destroyed, or other code closes the question,
    // neither callback runs.
    void WhenAnswered(const engine::RefTarget* owner, std::function<void()> yes, std::function<void()> no = {});

    // For callers that subscribe to the buttons themselves. They must close the question with
    // PopUpHandler::RemovePopUp(). BGButton is null in the game's questions: a tap beside the panel raises
    // SystemButtonHandler->BackButtonPressed.
    engine::Ref<engine::Button> Confirm, Cancel, BGButton;
    engine::Ref<SystemButtonEventsHandler> SystemButtonHandler;
    void ClearEvents();

    // With preLocalised, titleKey and bodyKey are plain text. Otherwise titleKey is the id of a text, and bodyKey can
    // be either. buttonText can always be either. costType is a ZXObjectType; with Ignore, the button shows no price.
    void SetStrings(const std::string& titleKey, const std::string& bodyKey, const std::string& buttonText,
                    bool preLocalised);
    void SetStrings(const std::string& titleKey, const std::string& bodyKey, const std::string& buttonText,
                    bool preLocalised, int costType);
    int CurrencyType() const { return currency_type_; }
    void SetCurrencyType(int currencyType);
    void ForceUpdateContentLayout();
    void OnEnable() override { ShowPurse(); }
    void OnDisable() override;

    engine::Ref<engine::Text> Cost, NoCostText, TitleText, MsgText;
    engine::Ref<engine::Image> CurrencyIconImage;
    engine::Ref<engine::Object> CurrencyEffects;  // shown only for coins

    DESCRIBE(PurchaseConfirmation, base(engine::Component),
             fields(Confirm, Cancel, SystemButtonHandler, Cost, NoCostText, TitleText, MsgText, CurrencyIconImage),
             optional(BGButton, CurrencyEffects))

private:
    void ShowPurse();

    int currency_type_ = -1;
};

}  // namespace game
