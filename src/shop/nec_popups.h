#pragma once
// Not enough coins, gems or tickets: what the player can do about it, without leaving his screen. PopUpHandler chooses
// which of these he sees.

#include "core/base/dispatcher.h"
#include "data/messages/rewards.h"
#include "engine/ui/text.h"
#include "ui/frame/nec_popup.h"

namespace game {

// Sells him the missing coins for gems.
class NECPopupConvert final : public NECPopup<IMessageHandler<MConvertCurrency, MsgSender::Server>> {
public:
    void Show(int typeRequired, int typeDeficit);
    void OnConfirmClicked();

    DESCRIBE(NECPopupConvert, base(engine::Component), fields(SystemButtonHandler, BodyText, ConfirmButtonText),
             method(OnConfirmClicked, OnCancel))

private:
    engine::Routine Handle(MConvertCurrency::SMsg reply) override;

    engine::Ref<engine::Text> BodyText, ConfirmButtonText;
    int TypeRequired = 0, TypeDeficit = 0;
};

// Says how many gems he needs, and offers some for money.
class NECPopupPurchasePremium final : public NECPopup<> {
public:
    void Show(int typeRequired, int typeDeficit);

    DESCRIBE(NECPopupPurchasePremium, base(engine::Component), fields(SystemButtonHandler, NoPacksObject, BodyText),
             method(OnCancel))

private:
    engine::Ref<engine::Object> NoPacksObject;
    engine::Ref<engine::Text> BodyText;
};

class NECPopupPurchaseRaidTickets final : public NECPopup<> {
public:
    void Show();
    void ClearEvents() override;

    DESCRIBE(NECPopupPurchaseRaidTickets, base(engine::Component), fields(SystemButtonHandler), method(OnCancel))
};

}  // namespace game
