/*
 * Fills in the question and connects its buttons to the caller's answers. WhenAnswered wraps both
 * answers so that the first one given closes the question and disconnects all the others.
 * SetCurrencyType remembers the currency, because ShowPurse needs it again whenever the question
 * is enabled.
 */
#include "shop/purchase_confirmation.h"

#include "content/catalogue/currency_icon_table.h"
#include "content/localisation/localise.h"
#include "content/types/object_type.h"
#include "core/optional_parts.h"
#include "data/layer/data_layer.h"
#include "engine/ui/layout.h"
#include "frame/nav_bar_view.h"
#include "frame/pop_up_handler.h"

namespace game {

REGISTER(PurchaseConfirmation)

void PurchaseConfirmation::WhenAnswered(const engine::RefTarget* owner, std::function<void()> yes,
                                        std::function<void()> no) {
    // The order matters. The subscriptions go before the answer runs, so if the answer calls
    // WhenAnswered on this same object, its new subscriptions survive.
    const auto close_and = [this](std::function<void()> answer) {
        return [this, answer = std::move(answer)] {
            PopUpHandler::Instance()->RemovePopUp(*this);
            ClearEvents();
            if (answer) answer();
        };
    };
    // Replaces what an earlier call subscribed; otherwise one click would run both the old and the
    // new answer. It also drops the handlers that other code added to these buttons.
    ClearEvents();
    const auto refuse = close_and(std::move(no));
    if (Confirm) Confirm->Clicked.Add(owner, close_and(std::move(yes)));
    if (Cancel) Cancel->Clicked.Add(owner, refuse);
    if (BGButton) BGButton->Clicked.Add(owner, refuse);
    if (SystemButtonHandler) SystemButtonHandler->BackButtonPressed.Add(owner, refuse);
}

void PurchaseConfirmation::ClearEvents() {
    for (const engine::Ref<engine::Button>& button : {Confirm, Cancel, BGButton})
        if (button) button->Clicked.RemoveAll();
    if (SystemButtonHandler) SystemButtonHandler->BackButtonPressed.RemoveAll();
}

void PurchaseConfirmation::SetStrings(const std::string& titleKey, const std::string& bodyKey,
                                      const std::string& buttonText, bool preLocalised) {
    SetStrings(titleKey, bodyKey, buttonText, preLocalised, ZXObjectType::Invalid);
}

// The button text goes to one of two labels, and the other is hidden with its old words. A
// costType other than Ignore selects Cost, which is how the shorter overload gets its price label.
void PurchaseConfirmation::SetStrings(const std::string& titleKey, const std::string& bodyKey,
                                      const std::string& buttonText, bool preLocalised, int costType) {
    const bool is_free = costType == ZXObjectType::Ignore;
    SetWords(TitleText, preLocalised ? titleKey : Localise(titleKey));
    SetWords(MsgText, preLocalised ? bodyKey : LocaliseOr(bodyKey, bodyKey));
    SetWords(is_free ? NoCostText : Cost, LocaliseOr(buttonText, buttonText));
    SetShown(NoCostText, is_free);
    SetShown(Cost, !is_free);
}

void PurchaseConfirmation::SetCurrencyType(int currencyType) {
    currency_type_ = currencyType;
    const DataLayer* records = DataLayer::Instance();
    const bool of_faction = currencyType == ZXObjectType::FactionToken && records && records->UserGameData;
    // Without the player's data, the icon is looked up with PID 0.
    const unsigned pid = of_faction ? records->UserGameData->faction : 0;
    if (CurrencyIconImage)
        CurrencyIconImage->SetSprite(CurrencyIconTable::Instance()->GetCurrencyIcon(currencyType, 0, pid));
    if (CurrencyEffects) CurrencyEffects->SetActive(currencyType == ZXObjectType::SoftCurrency);
    // The currency can change while the question is already open, when OnEnable won't run again.
    ShowPurse();
}

void PurchaseConfirmation::ShowPurse() {
    const bool wants_money =
        currency_type_ == ZXObjectType::SoftCurrency || currency_type_ == ZXObjectType::HardCurrency;
    if (NavBarView* bars = NavBarView::Existing()) bars->CurrencyBarOverlayUI(wants_money, this);
}

void PurchaseConfirmation::OnDisable() {
    // Withdraws the request that ShowPurse made with the same `this`, whatever the currency is.
    if (NavBarView* bars = NavBarView::Existing()) bars->CurrencyBarOverlayUI(false, this);
}

void PurchaseConfirmation::ForceUpdateContentLayout() {
    if (Confirm) engine::Layout::RebuildNow(Confirm->GetRect());
}

}  // namespace game
