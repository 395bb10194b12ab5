#pragma once
// Pop-ups for a player who doesn't have enough coins, gems or tickets (NEC: not enough currency). If possible, they
// sell what is missing, so that the player can stay on the current screen. PopUpHandler opens them.

#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "frame/nec_popup.h"

namespace game {

class ShopItemBase;
struct TransactionEventArgs;

// Sells the missing coins, or seasonal currency, for gems.
class NECPopupConvert final : public NECPopup<> {
public:
    void Show(int typeRequired, int typeDeficit);
    void OnConfirmClicked();

    DESCRIBE(NECPopupConvert, base(engine::Component),
             fields(SystemButtonHandler, Picture, BodyText, ConfirmButtonText), method(OnConfirmClicked, OnCancel))

private:
    engine::Ref<engine::Image> Picture;  // shows what is missing
    engine::Ref<engine::Text> BodyText, ConfirmButtonText;
    int TypeRequired = 0, TypeDeficit = 0;
};

// Says how many gems are missing, and offers packs of gems, if there are any.
class NECPopupPurchasePremium final : public NECPopup<> {
public:
    void Show(int typeRequired, int typeDeficit);
    void ClearEvents() override;

    DESCRIBE(NECPopupPurchasePremium, base(engine::Component), fields(SystemButtonHandler, NoPacksObject, BodyText),
             optional(PremiumItems), method(OnCancel))

private:
    void HandleTransactionComplete(const TransactionEventArgs& args);

    engine::Ref<engine::Object> NoPacksObject;
    engine::Ref<engine::Text> BodyText;
    std::vector<engine::Ref<ShopItemBase>> PremiumItems;
    int RequiredToBuy = 0, TotalNeeded = 0, TypeRequired = 0, TypeDeficit = 0;
};

class NECPopupPurchaseRaidTickets final : public NECPopup<> {
public:
    void Show();
    void ClearEvents() override;

    DESCRIBE(NECPopupPurchaseRaidTickets, base(engine::Component), fields(SystemButtonHandler, PremiumItems),
             method(OnCancel))

private:
    void HandleTransactionComplete(const TransactionEventArgs& args);

    std::vector<engine::Ref<ShopItemBase>> PremiumItems;
};

}  // namespace game
