/*
 * Sells the daily subscription and tells the server when a running one has ended. The shop item
 * and the button controller follow the same pattern: each looks up the running subscription, hides
 * its offer while there is one, and starts a timer that compares the end time with the clock. When
 * the time has passed, the timer is cleared and ReportEnd() sends the message. Each class keeps
 * its own timer and clears it before starting another.
 */
#include "shop/daily_subscription_items.h"

#include "content/catalogue/shop.h"
#include "content/localisation/localise.h"
#include "core/optional_parts.h"
#include "data/layer/data_layer.h"
#include "data/messages/shop.h"
#include "data/records/user_daily_subscription_data.h"
#include "data/rules/feature_controller.h"
#include "data/rules/shop_rules.h"
#include "engine/base/text.h"
#include "navigation/state_manager.h"
#include "online/orvane_accounts.h"
#include "shop/shop.h"
#include "shop/shop_user_interface.h"

namespace game {

REGISTER(SubscriptionPurchasedPopUp, DailySubscriptionShopItem)
SYSTEM(DailySubscriptionButtonController)

namespace {

// Seconds in a day; turns a Duration into whole days.
constexpr double kOneDay = 86400;

const UserDailySubscriptionData& Own() {
    return *DataLayer::Instance()->UserDailySubscriptionData;
}

void ReportEnd(unsigned pid) {
    Dispatcher::Send(MFinishDailySubscription::CMsg{.UserID = OrvaneAccounts::UserID(), .DailySubscriptionPID = pid});
}

}  // namespace

void SubscriptionPurchasedPopUp::Show(std::function<void()> cancelButtonAction) {
    GetObject()->SetActive(true);
    for (const auto& button : {BGButton, CancelButton}) {
        if (!button) continue;
        // The pop-up can be shown many times; without this, the actions of earlier calls would run
        // as well.
        button->Clicked.RemoveAll();
        button->Clicked.Add(this, cancelButtonAction);
    }
}

// ---- In the market ----

void DailySubscriptionShopItem::Setup() {
    DailySubscriptionData = dynamic_cast<const ContentDailySubscriptionData*>(ShopItemData);
    // Cleared before any return, so that a timer from an earlier Setup() can't go on watching an
    // old subscription.
    ClearTimer();
    if (!DailySubscriptionData || !DailySubscriptionData->AvailableShop) return GetObject()->SetActive(false);
    const unsigned pid = DailySubscriptionData->PID;
    const DailySubscription* running = Own().GetActiveSubscription(pid);
    if (running) {
        GetObject()->SetActive(false);
        // A running subscription isn't for sale, but its hidden item must tell the server when it has ended.
        TimeHandler =
            TimerManager::AddTimer(1, 0, this, [this, end = running->SubscriptionEndTime] { UpdateTimerText(end); });
        // A subscription can still be found above without counting as active here. Then the item
        // is filled in and offered again, while the timer just started still reports the end.
        if (Own().IsSubsciptionActive(pid)) return;
    }
    SetWords(TitleText, DailySubscriptionData->InterfaceName);
    SetButtonText();
    ShowWhatItBrings();
    if (ButtonComponent) {
        ButtonComponent->Clicked.RemoveAll();
        ButtonComponent->Clicked.Add(this, &ShopItemBase::PurchaseItem);
    }
    GetObject()->SetActive(true);
}

// DailySubscriptionData must be set; Setup() checks it first. Only the first reward of each list
// counts, and an empty list counts as 0. With 300 at once, 100 a day and a Duration of 2592000,
// there are 30 days and the total shown is 300 + 30 * 100 = 3300.
void DailySubscriptionShopItem::ShowWhatItBrings() {
    const auto& item = *DailySubscriptionData;
    const auto at_once = item.InstantReward.GetRewards(RewardSourceType::DailySubscription);
    const auto each_day = UtilityMethods::GetDailyRewards(item, 1);
    const int instant = at_once.empty() ? 0 : at_once.front().Quantity, days = int(item.Duration / kOneDay);
    const int daily = each_day.empty() ? 0 : each_day.front().Quantity;
    if (infoText && !each_day.empty())
        infoText->SetContent(Localise("LOC_SHOP_DAILY_CYRSTALS_BODY", instant, daily, days));
    SetWords(QuantityText, engine::ToText(instant + days * daily));
}

void DailySubscriptionShopItem::SetButtonText() {
    SetShown(CurrencyIconImage, false);
    if (DailySubscriptionData) SetWords(CostTextComponent, DailySubscriptionData->CostString);
}

void DailySubscriptionShopItem::UpdateTimerText(double expiryTime) {
    // At the exact end time it still waits; the first tick after it reports the end.
    if (expiryTime >= TimerManager::GetTime() || !DailySubscriptionData) return;
    // Stopping the timer first means that the end is reported once, not at every later tick.
    ClearTimer();
    ReportEnd(DailySubscriptionData->PID);
}

void DailySubscriptionShopItem::ClearTimer() {
    TimerManager::ClearTimer(std::exchange(TimeHandler, {}));
}

void DailySubscriptionShopItem::PurchaseItemInternal() {
    if (!DailySubscriptionData) return;
    Shop& shop = *Shop::Instance();
    // Keeps a repeated tap from registering the handler twice.
    shop.TransactionComplete.RemoveAll(this);
    shop.TransactionComplete.Add(this, &DailySubscriptionShopItem::HandleTransactionComplete);
    shop.PurchaseItem(*DailySubscriptionData);
}

void DailySubscriptionShopItem::HandleTransactionComplete(const TransactionEventArgs& args) {
    // Results for other products don't end the wait for this one.
    if (DailySubscriptionData && args.PID != DailySubscriptionData->PID) return;
    Shop::Instance()->TransactionComplete.RemoveAll(this);
}

void DailySubscriptionShopItem::OnPurchaseCancelled() {
    ShopItemBase::OnPurchaseCancelled();
    // A cancelled purchase ends the wait too, so the handler doesn't stay registered with Shop.
    Shop::Instance()->TransactionComplete.RemoveAll(this);
}

void DailySubscriptionShopItem::Cleanup() {
    ShopItemBase::Cleanup();
    // From here on, this item no longer watches for the end of the subscription.
    ClearTimer();
    SetShown(SubscriptionPurchasedPopup, false);
    if (!Shop::IsNull()) Shop::Instance()->TransactionComplete.RemoveAll(this);
}

void DailySubscriptionShopItem::OnClickToolTip(bool active) {
    SetShown(SubscriptionInfoPopup, active);
}

// ---- On the map and in the hub ----

void DailySubscriptionButtonController::CheckDailySubscription() {
    // Called on entering the map and the hub; clearing first keeps a single timer however often
    // that happens.
    ClearTimer();
    // While the market is locked, there is neither a button nor a timer.
    if (!FeatureController::IsFeatureUnlocked(Feature::Shop)) return SetShown(ButtonObj, false);
    const DailySubscription* running = Own().GetActiveSubscription(ContentPID);
    SetShown(ButtonObj, !running);
    // The end time is copied into the callback, so the timer doesn't depend on the record behind
    // `running` staying in place.
    if (running)
        TimeHandler =
            TimerManager::AddTimer(1, 0, this, [this, end = running->SubscriptionEndTime] { UpdateTimer(end); });
}

void DailySubscriptionButtonController::Leave() {
    // Outside the map and the hub this class doesn't watch the end; CheckDailySubscription()
    // starts again on the next entry.
    ClearTimer();
    SetShown(ButtonObj, false);
}

void DailySubscriptionButtonController::UpdateTimer(double expiryTime) {
    if (expiryTime >= TimerManager::GetTime()) return;
    ClearTimer();
    ReportEnd(ContentPID);
}

void DailySubscriptionButtonController::ClearTimer() {
    TimerManager::ClearTimer(std::exchange(TimeHandler, {}));
}

void DailySubscriptionButtonController::OnButtonClick() {
    // Set before the change of state, so that the choice is already there when the shop opens.
    ShopUserInterface::Instance()->QueuedShopSection = ShopSection::Bundles;
    StateManager::ChangeState<State::Shop>();
}

}  // namespace game
