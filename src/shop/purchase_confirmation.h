#pragma once
// A question with a price: title, words, and a button that says what it costs. Without a price it is any question.
// PopUpHandler shows it and fills it in; whoever asked says what an answer does. Whoever is asked for coins or gems sees
// above it how many he has.

#include "engine/ui/button.h"
#include "engine/ui/text.h"
#include "frame/system_button_event_handler_stack.h"

namespace game {

class PurchaseConfirmation : public engine::Component {
public:
    // The answer closes it first. Any way out but its button is a no. The owner is who asks: when he has gone, nobody
    // wants to know.
    void WhenAnswered(const engine::Mortal* owner, std::function<void()> yes, std::function<void()> no = {});

    // By hand, for a requester that binds its own operations. They close it: PopUpHandler::RemovePopUp.
    engine::Ref<engine::Button> Confirm, Cancel, BGButton;  // the last one is everything beside the panel
    engine::Ref<SystemButtonEventsHandler> SystemButtonHandler;
    void ClearEvents();

    // Ids, unless they are localised already. The cost is a ZXObjectType; -1: only words on the button.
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
    engine::Ref<engine::Object> CurrencyEffects;  // only for coins

    DESCRIBE(PurchaseConfirmation, base(engine::Component),
             fields(Confirm, Cancel, BGButton, SystemButtonHandler, Cost, NoCostText, TitleText, MsgText,
                    CurrencyIconImage, CurrencyEffects))

private:
    void ShowPurse();

    int currency_type_ = -1;
};

}  // namespace game
