#include "shop/nec_popups.h"

#include "content/catalogue/currency_icon_table.h"
#include "content/catalogue/events.h"
#include "content/localisation/localisation_manager.h"
#include "content/localisation/localise.h"
#include "data/layer/data_layer.h"
#include "data/records/user_currency_data.h"
#include "data/rules/prices.h"
#include "data/util/object_type.h"
#include "engine/base/not_built.h"
#include "meta/events/seasonal_event_system.h"
#include "persistence/orvane_accounts.h"
#include "persistence/server_wait.h"
#include "rewards/reward_receiver.h"

namespace game {

REGISTER(NECPopupConvert)
REGISTER(NECPopupPurchasePremium)
REGISTER(NECPopupPurchaseRaidTickets)

namespace {

// As this season calls it.
std::string NameOf(int type, int amount) {
    const ContentSeasonalEventData* season = SeasonalEventSystem::Instance()->ActiveSeasonalEventData;
    if (!season) return {};
    const int icon = type == ZXObjectType::SeasonalBoost ? season->BoostCurrencyIcon : season->SummonCurrencyIcon;
    return CurrencyIconTable::Instance()->GetCurrencyName(type, amount, unsigned(icon));
}

std::string Offer(int type, int amount, int price) {
    if (type != ZXObjectType::SeasonalBoost && type != ZXObjectType::SeasonalSummon)
        return Localise("LOC_NEC_PURCHASE_SOFT", amount, price);
    const auto text = LocalisationManager::Convert()->LocaliseTextFromId("LOC_NEC_PURCHASE_SEASONAL", amount);
    return StringUtil::BuildStringFormat(text.value_or(""), amount, price, NameOf(type, amount));
}

}  // namespace

// ---- Gems for coins ----

void NECPopupConvert::Show(int typeRequired, int typeDeficit) {
    Begin();
    TypeRequired = typeRequired;
    TypeDeficit = typeDeficit;
    const int price = UtilityMethods::GetPriceInGems(typeRequired, typeDeficit).value_or(0);
    BodyText->SetContent(Offer(typeRequired, typeDeficit, price));
    ConfirmButtonText->SetContent(std::to_string(price));
}

void NECPopupConvert::OnConfirmClicked() {
    SystemButtonHandler->SetEnabled(false);
    ServerWait::Show();
    Dispatcher::Send(MConvertCurrency::CMsg{
        .UserID = OrvaneAccounts::UserID(), .DesiredType = TypeRequired, .DesiredQuantity = TypeDeficit});
}

engine::Routine NECPopupConvert::Handle(MConvertCurrency::SMsg reply) {
    ServerWait::Hide();
    for (const RewardData& reward : reply.Results) RewardReceiver::ApplyReward(reward);
    End(reply.Success ? &PopUpHandler::OnCurrencyConversionSuccessEvent : &PopUpHandler::OnCancelEvent);
    co_return;
}

// ---- Money for gems ----

void NECPopupPurchasePremium::Show(int typeRequired, int typeDeficit) {
    Begin();
    const int held = DataLayer::Instance()->UserCurrencyData->HardCurrency;
    const bool for_gems = typeRequired == ZXObjectType::SoftCurrency || typeRequired == ZXObjectType::SeasonalSummon;
    const std::optional<int> price = UtilityMethods::GetPriceInGems(typeRequired, typeDeficit);
    const int missing = for_gems && price ? *price - held : typeDeficit;
    BodyText->SetContent(Localise("LOC_NEC_PURCHASE_PREMIUM", missing));
    NOT_BUILT("packs of gems");
    NoPacksObject->SetActive(true);
}

void NECPopupPurchaseRaidTickets::Show() {
    Begin();
    NOT_BUILT("packs of tickets");
}

void NECPopupPurchaseRaidTickets::ClearEvents() {
    PopUpHandler::Instance()->OnRaidTicketPurchaseSuccessEvent.Clear();
    PopUpHandler::Instance()->OnCancelEvent.Clear();
}

}  // namespace game
