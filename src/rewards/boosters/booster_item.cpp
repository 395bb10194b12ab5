/*
 * Shows one booster as a card and handles its taps. InitItem fills in the texts that stay the
 * same, then SetBoosterState picks one of three looks; for an owned booster, UpdateAvailability
 * also checks whether one is already running. A tap opens a confirmation, and its answer leads to
 * the shop or to an activation request. That request doesn't change the card: the sections do so
 * once the server has replied.
 */
#include "rewards/boosters/booster_item.h"

#include "content/catalogue/content_layer.h"
#include "content/catalogue/currency_icon_table.h"
#include "content/catalogue/items.h"
#include "content/localisation/localise_count.h"
#include "content/types/object_type.h"
#include "content/util/time_text.h"
#include "core/base/dispatcher.h"
#include "data/layer/data_layer.h"
#include "data/messages/shop.h"
#include "data/records/user_booster_data.h"
#include "engine/base/text.h"
#include "engine/scene/atlas.h"
#include "online/orvane_accounts.h"
#include "online/server_wait.h"
#include "shop/purchase_confirmation.h"
#include "shop/shop.h"
#include "shop/shop_user_interface.h"
#include "ui/popups/tool_tip_manager.h"

namespace game {

REGISTER(BoosterItem)

namespace {

UserBoosterData& Boosters() {
    return *DataLayer::Instance()->UserBoosterData;
}

}  // namespace

void BoosterItem::InitItem(unsigned boosterPID, BoosterState boosterState) {
    BoosterPId = boosterPID;
    boosterData = ContentLayer::GetDataObject<ContentBoosterData>(boosterPID);
    // Without content the item is hidden and stays without texts or state, since these read
    // boosterData. The tap handlers check it for null for the same reason.
    if (!boosterData) return GetObject()->SetActive(false);
    BoosterTitle->SetContent(Localise(TextId()));
    Effect->SetContent(Localise(TextId("_EFFECT")));
    const auto time = engine::TimeSpan::FromSeconds(boosterData->TimeInSeconds);
    Duration->SetContent(Localise("LOC_BOOSTER_LASTS", UtilityMethods::LocaliseTimeSpan(time, false)));
    BoosterImage->SetSprite(
        CurrencyIconTable::Instance()->GetCurrencyIcon(ZXObjectType::Booster, int(boosterData->Type), boosterPID));
    SetBoosterState(boosterState);
}

std::string BoosterItem::TextId(const char* end) const {
    // A type named Speed would give LOC_BOOSTER_SPEED, and with the end _DESC,
    // LOC_BOOSTER_SPEED_DESC.
    return "LOC_BOOSTER_" + engine::ToUpper(engine::EnumName(boosterData->Type)) + end;
}

std::string BoosterItem::Description() const {
    // The duration is the text that InitItem wrote. It can be read even while the field is
    // disabled for an active booster.
    return Localise(TextId("_DESC")) + "\n" + Duration->Content();
}

void BoosterItem::SetBoosterState(BoosterState state) {
    CurrentBoosterState = state;
    ActiveStateObj->SetActive(state == BoosterState::Active);
    AvailableStateObj->SetActive(state == BoosterState::Available);
    PurchasableObj->SetActive(state == BoosterState::Purchasable);
    CardBackground->SetActive(state == BoosterState::Active);
    Duration->SetEnabled(state != BoosterState::Active);  // then the remaining time is shown
    // Without this, an item that leaves the active state would keep its timer, and one that enters
    // it again would have two.
    ClearTimer();
    switch (state) {
        case BoosterState::Active:
            // The direct call sets TimeRemaining at once, which the active section needs for
            // sorting as soon as the item is added. The timer then keeps it current.
            ShowTimeRemaining();
            activeBoosterTimerHandle = TimerManager::AddTimer(1, 0, this, &BoosterItem::ShowTimeRemaining);
            BoosterButton->SetInteractable(false);
            break;
        case BoosterState::Available:
            UpdateAvailability();
            break;
        case BoosterState::Purchasable:
            CurrencyIcon->SetSprite(CurrencyIconTable::Instance()->GetCurrencyIcon(boosterData->CostType, 1, 0));
            CurrencyCost->SetContent(UtilityMethods::LocaliseNumberSeperators(boosterData->CostValue));
            BoosterButton->SetInteractable(true);
            break;
    }
}

void BoosterItem::UpdateAvailability() {
    const bool runs = Boosters().IsBoosterActivated(BoosterPId);
    Quantity->SetContent(WriteAmount(Boosters().GetBoosterCount(BoosterPId)));
    Status->SetContent(Localise(runs ? "LOC_BOOSTER_IN_USE" : "LOC_BOOSTER_USE"));
    StatusPlate->SetStateSprite(runs ? engine::FindSprite("ui/off") : engine::Sprite());
    Status->SetStyleName(runs ? "Label" : "SmallInk");
    CardBackground->SetActive(runs);
    // Active only blocks taps here: the item keeps the look of an owned booster and gets no timer,
    // because SetBoosterState isn't called.
    CurrentBoosterState = runs ? BoosterState::Active : BoosterState::Available;
    BoosterButton->SetInteractable(!runs);
}

// ---- Time ----

void BoosterItem::ShowTimeRemaining() {
    // This goes below zero until the server has ended the booster: an expiry at 1000 and a time of
    // 1003 give -3, which sorts first but is shown as 0.
    TimeRemaining = Boosters().GetExpiryTimeOfActiveBooster(BoosterPId) - TimerManager::GetTime();
    const double shown = std::max(0.0, TimeRemaining);
    BoosterTime->SetContent(UtilityMethods::LocaliseTimeSpan(engine::TimeSpan::FromSeconds(shown)));
}

// ---- Buttons ----

void BoosterItem::OnClickBooster() {
    if (!boosterData || CurrentBoosterState == BoosterState::Active) return;
    // Decided now and captured below, so that the answer fits the question that was asked, even if
    // the item's state changes while the confirmation is open.
    const bool buys = CurrentBoosterState == BoosterState::Purchasable;
    ShopUserInterface& shop = *ShopUserInterface::Instance();
    PurchaseConfirmation* question =
        buys ? shop.ShowPurchaseConfirmation(BoosterImage->Sprite(), BoosterTitle->Content(),
                                             UtilityMethods::LocaliseNumberSeperators(boosterData->CostValue), "",
                                             boosterData->CostType, Description(), false)
             : shop.ShowPurchaseConfirmation(BoosterImage->Sprite(), BoosterTitle->Content(),
                                             Localise("LOC_BOOSTER_USE"), "", -1, Description(),
                                             "LOC_BOOSTER_POPUP_ACTIVATE_TITLE", false);
    if (question) question->WhenAnswered(this, [this, buys] { buys ? Buy() : Activate(); });
}

void BoosterItem::Buy() {
    Shop::Instance()->PurchaseBooster(*boosterData);
}

void BoosterItem::Activate() {
    // BoosterCollectionView hides this again when the reply arrives, whether or not the activation
    // succeeded.
    ServerWait::Show();
    Dispatcher::Send(MUserActivateBooster::CMsg{.UserID = OrvaneAccounts::UserID(), .BoosterPID = BoosterPId});
}

void BoosterItem::OnClickInfoButton() {
    if (boosterData) ToolTipManager::Instance()->Show(Description(), this, {}, false);
}

}  // namespace game
