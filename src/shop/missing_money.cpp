#include "shop/missing_money.h"

#include "content/types/object_type.h"
#include "content/types/states.h"
#include "data/layer/data_layer.h"
#include "data/records/user_currency_data.h"
#include "engine/ui/popup.h"
#include "frame/pop_up_handler.h"
#include "meta/factions/faction_shop.h"
#include "navigation/state_manager.h"
#include "shop/purchase_confirmation.h"

namespace game {

namespace {

// Opens the screen where creatures move into the player's house. The house's shop may be open above it, and must close.
void GoToTokens() {
    if (const auto* shelf = engine::Object::FindFirst<FactionShopPopup>()) shelf->Get<engine::Popup>()->Close();
    StateManager::ChangeState<State::Conversion>();
}

// House tokens can't be bought for gems. The player gets them for creatures that move into their house.
void ShowWayToTokens(const engine::RefTarget* owner) {
    PurchaseConfirmation* question = PopUpHandler::Instance()->RequestConfirmPopUp(
        PopUpHandler::PopUpType::BasicConfirmation, "LOC_FACTION_NOT_ENOUGH_TOKENS_HEADER",
        "LOC_FACTION_NOT_ENOUGH_TOKENS_BODY", "LOC_FACTION_TO_HOUSES");
    if (question) question->WhenAnswered(owner, &GoToTokens);
}

}  // namespace

bool OfferMissingCurrency(PriceTag price, const engine::RefTarget* owner, std::function<void()> retry,
                          std::function<void()> give_up) {
    const UserCurrencyData& purse = *DataLayer::Instance()->UserCurrencyData;
    if (purse.HasSufficientCurrency(price.type, price.amount, 0)) return false;
    if (price.type == ZXObjectType::FactionToken) {
        if (give_up) give_up();
        ShowWayToTokens(owner);
        return true;
    }
    PopUpHandler& pop_ups = *PopUpHandler::Instance();
    const bool are_tickets = price.type == ZXObjectType::RaidTicket;
    engine::Event<>& success =
        are_tickets ? pop_ups.OnRaidTicketPurchaseSuccessEvent : pop_ups.OnCurrencyConversionSuccessEvent;
    // An earlier question that was closed without an answer may have left its callbacks here.
    success.Clear();
    pop_ups.OnCancelEvent.Clear();
    success.Add(owner, std::move(retry));
    if (give_up) pop_ups.OnCancelEvent.Add(owner, std::move(give_up));
    if (are_tickets)
        pop_ups.ShowNECRaidTickets();
    else
        pop_ups.ShowNEC(price.type, price.amount - purse.GetCurrency(price.type, 0));
    return true;
}

}  // namespace game
