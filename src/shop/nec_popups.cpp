/*
 * Tells a player what is missing, offers it for sale, and reports the outcome through the
 * PopUpHandler events to which OfferMissingCurrency has attached its caller's callbacks. Coins and
 * seasonal currency go through CurrencyConverter, which answers in a callback. Gems and tickets
 * come as packs from Shop, whose TransactionComplete event is followed from Show until
 * ClearEvents. When gems were bought to get coins, the exchange follows at once.
 */
#include "shop/nec_popups.h"

#include <algorithm>

#include "content/catalogue/currency_icon_table.h"
#include "content/catalogue/events.h"
#include "content/catalogue/shop.h"
#include "content/localisation/localise_count.h"
#include "content/types/object_type.h"
#include "content/util/time_text.h"
#include "core/optional_parts.h"
#include "data/layer/data_layer.h"
#include "data/records/user_currency_data.h"
#include "data/rules/prices.h"
#include "meta/events/seasonal_event_system.h"
#include "rewards/hud/reward_picture.h"
#include "shop/currency_converter.h"
#include "shop/shop.h"
#include "shop/shop_item_base.h"

namespace game {

REGISTER(NECPopupConvert)
REGISTER(NECPopupPurchasePremium)
REGISTER(NECPopupPurchaseRaidTickets)

namespace {

// Returns the name of a seasonal currency, which is different in each season.
std::string NameOf(int type, int amount) {
    const ContentSeasonalEventData* season = SeasonalEventSystem::Instance()->ActiveSeasonalEventData;
    if (!season) return {};
    // Any type but SeasonalBoost gets the summon currency's icon, so call this for the two
    // seasonal types only, as Offer does.
    const int icon = type == ZXObjectType::SeasonalBoost ? season->BoostCurrencyIcon : season->SummonCurrencyIcon;
    return CurrencyIconTable::Instance()->GetCurrencyName(type, amount, unsigned(icon));
}

// The sentence holds two numbers, each with its own call of LocaliseCount: the price is put into
// words first, and that text goes into the sentence about the amount.
std::string Offer(int type, int amount, int price) {
    const std::string gems = LocaliseCount("LOC_NEC_GEMS", price);
    if (type != ZXObjectType::SeasonalBoost && type != ZXObjectType::SeasonalSummon)
        return LocaliseCount("LOC_NEC_PURCHASE_SOFT", amount, gems);
    return LocaliseCount("LOC_NEC_PURCHASE_SEASONAL", amount, gems, NameOf(type, amount));
}

}  // namespace

// ---- Coins and seasonal currencies, for gems ----

void NECPopupConvert::Show(int typeRequired, int typeDeficit) {
    Begin();
    TypeRequired = typeRequired;
    TypeDeficit = typeDeficit;
    // For display only: OnConfirmClicked passes on the type and the deficit, not this price.
    const int price = UtilityMethods::GetPriceInGems(typeRequired, typeDeficit).value_or(0);
    BodyText->SetContent(Offer(typeRequired, typeDeficit, price));
    ConfirmButtonText->SetContent(UtilityMethods::LocaliseNumberSeperators(price));
    SetPicture(Picture, PictureOfReward({.RewardType = typeRequired, .Quantity = typeDeficit}, typeDeficit));
}

void NECPopupConvert::OnConfirmClicked() {
    SystemButtonHandler->SetEnabled(false);
    // The answer may come after the pop-up is gone, hence the test of the Ref. Success leads to
    // the caller's retry, failure to its give_up.
    CurrencyConverter::Instance()->Convert(TypeRequired, TypeDeficit, [self = engine::Ref(this)](bool success) {
        if (self) self->End(success ? &PopUpHandler::OnCurrencyConversionSuccessEvent : &PopUpHandler::OnCancelEvent);
    });
}

// ---- Gems ----

namespace {

constexpr size_t kSlots = 3;

int Gems() {
    return DataLayer::Instance()->UserCurrencyData->HardCurrency;
}

// are_two: the second pack goes to the right slot, and the middle one stays empty.
void Fill(const std::vector<engine::Ref<ShopItemBase>>& slots, const std::vector<const ContentDataObject*>& packs,
          bool are_two) {
    // Hides packs from an earlier Show, as there may be fewer now.
    for (const auto& slot : slots) SetShown(slot, false);
    for (size_t i = 0; i < std::min(packs.size(), kSlots); ++i) {
        const size_t place = i == 1 && are_two ? 2 : i;
        // The list of slots may be short or hold empty references; a pack without a slot is left
        // out.
        if (place >= slots.size() || !slots[place]) continue;
        slots[place]->GetObject()->SetActive(true);
        slots[place]->ContentPID.value = packs[i]->PID;
        slots[place]->GetShopItemData();
        slots[place]->Setup();
    }
}

// Keeps one pack for each quantity. A promotion replaces the usual pack. `packs` must be sorted by quantity.
std::vector<const ContentDataObject*> OneOfEach(const std::vector<const ContentDataObject*>& packs) {
    std::vector<const ContentDataObject*> kept;
    for (const ContentDataObject* pack : packs) {
        // Only the last kept pack is compared, so equal quantities must be neighbours. From 100,
        // 100 (promotion) and 500, the promotion and 500 remain. Of two promotions with the same
        // quantity, the later one stays.
        if (kept.empty() || kept.back()->QuantityValue() != pack->QuantityValue())
            kept.push_back(pack);
        else if (pack->PromotionActive)
            kept.back() = pack;
    }
    return kept;
}

}  // namespace

void NECPopupPurchasePremium::Show(int typeRequired, int typeDeficit) {
    Begin();
    TypeRequired = typeRequired;
    TypeDeficit = typeDeficit;
    const bool for_gems = typeRequired == ZXObjectType::SoftCurrency || typeRequired == ZXObjectType::SeasonalSummon;
    const std::optional<int> price = UtilityMethods::GetPriceInGems(typeRequired, typeDeficit);
    // For coins and SeasonalSummon, the gem price of the deficit counts, less the gems already
    // there. If 500 missing coins cost 50 gems and the player has 20, RequiredToBuy is 30 and
    // TotalNeeded 50. Without a price, the deficit itself is used.
    RequiredToBuy = for_gems && price ? *price - Gems() : typeDeficit;
    TotalNeeded = Gems() + RequiredToBuy;
    BodyText->SetContent(LocaliseCount("LOC_NEC_PURCHASE_PREMIUM", RequiredToBuy));

    Shop& shop = *Shop::Instance();
    // Without this, a second Show before ClearEvents would make each purchase count twice.
    shop.TransactionComplete.RemoveAll(this);
    shop.TransactionComplete.Add(this, &NECPopupPurchasePremium::HandleTransactionComplete);
    auto packs = shop.GetAvailableItemsOfType<ContentPremiumData>();
    // Each pack must cover the whole gap alone. RequiredToBuy must be set by now.
    std::erase_if(packs, [this](const ContentDataObject* pack) {
        return !pack->Available() || pack->QuantityValue() < RequiredToBuy;
    });
    // OneOfEach needs this order. The sort is stable, so the shop's order decides between
    // promotions of equal quantity.
    std::ranges::stable_sort(packs, {}, &ContentDataObject::QuantityValue);
    NoPacksObject->SetActive(packs.empty());
    // If there are no packs, a player who lacks coins is also told how many, and where to win some.
    NoPacksObject->Get<engine::Text>()->SetContent(typeRequired == ZXObjectType::SoftCurrency
                                                       ? LocaliseCount("LOC_NEC_OR_COINS", typeDeficit)
                                                       : Localise("LOC_NEC_NO_PACKS"));
    Fill(PremiumItems, OneOfEach(packs), packs.size() == 2);
}

void NECPopupPurchasePremium::HandleTransactionComplete(const TransactionEventArgs& args) {
    // TotalNeeded is a balance, fixed when the pop-up opened, so gems count wherever they came
    // from. Below it, the pop-up stays open.
    if (!args.Success || Gems() < TotalNeeded) return;
    // Gems and SeasonalSummon end with success here, without an exchange. Only coins go on to the
    // converter.
    if (TypeRequired != ZXObjectType::SoftCurrency) {
        if (TypeRequired == ZXObjectType::HardCurrency || TypeRequired == ZXObjectType::SeasonalSummon)
            End(&PopUpHandler::OnCurrencyConversionSuccessEvent);
        return;
    }
    SystemButtonHandler->SetEnabled(false);
    CurrencyConverter::Instance()->Convert(TypeRequired, TypeDeficit, [self = engine::Ref(this)](bool success) {
        if (self) self->End(success ? &PopUpHandler::OnCurrencyConversionSuccessEvent : &PopUpHandler::OnCancelEvent);
    });
}

void NECPopupPurchasePremium::ClearEvents() {
    NECPopup::ClearEvents();
    if (!Shop::IsNull()) Shop::Instance()->TransactionComplete.RemoveAll(this);
}

// ---- Tickets ----

void NECPopupPurchaseRaidTickets::Show() {
    Begin();
    Shop& shop = *Shop::Instance();
    shop.TransactionComplete.RemoveAll(this);
    shop.TransactionComplete.Add(this, &NECPopupPurchaseRaidTickets::HandleTransactionComplete);
    auto packs = shop.GetAvailableItemsOfType<ContentRaidTicketData>();
    // Show gets no deficit, so even the smallest pack of tickets is offered. With more than three
    // packs, Fill takes the three smallest.
    std::erase_if(packs, [](const ContentDataObject* pack) { return pack->QuantityValue() <= 0; });
    std::ranges::stable_sort(packs, {}, &ContentDataObject::QuantityValue);
    Fill(PremiumItems, packs, packs.size() == 2);
}

void NECPopupPurchaseRaidTickets::HandleTransactionComplete(const TransactionEventArgs& args) {
    const auto is_ticket = [](const RewardData& reward) { return reward.RewardType == ZXObjectType::RaidTicket; };
    // One ticket among the rewards is enough, whatever number was missing. Other purchases leave
    // the pop-up open.
    if (args.Success && std::ranges::any_of(args.Results, is_ticket))
        End(&PopUpHandler::OnRaidTicketPurchaseSuccessEvent);
}

void NECPopupPurchaseRaidTickets::ClearEvents() {
    // These are the two events that OfferMissingCurrency fills for tickets. Clearing them keeps
    // callbacks of this question from answering a later one.
    PopUpHandler::Instance()->OnRaidTicketPurchaseSuccessEvent.Clear();
    PopUpHandler::Instance()->OnCancelEvent.Clear();
    if (!Shop::IsNull()) Shop::Instance()->TransactionComplete.RemoveAll(this);
}

}  // namespace game
