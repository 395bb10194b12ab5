/*
 * Takes a purchase from the request to the result. Each purchase method checks that nothing is
 * pending, lets CanPay compare the price with the player's money, then calls Begin and sends a
 * message; the handler of the reply applies the goods and ends in Finish, which raises
 * TransactionComplete. PendingPurchase is set while a purchase waits for money, and
 * TransactionPending while it waits for the server. PurchaseData covers both periods, so code that
 * reads it must also look at those two.
 */
#include "shop/shop.h"

#include <algorithm>

#include "content/catalogue/content_layer.h"
#include "content/catalogue/gachas.h"
#include "content/catalogue/items.h"
#include "content/catalogue/shop.h"
#include "content/global.h"
#include "content/localisation/localise.h"
#include "content/types/object_type.h"
#include "content/util/scene_helpers.h"
#include "data/layer/data_layer.h"
#include "data/layer/reward_receiver.h"
#include "data/records/player_incubator_data.h"
#include "data/records/user_currency_data.h"
#include "data/rules/shop_utilities.h"
#include "data/rules/stats.h"
#include "engine/base/contains.h"
#include "engine/base/log.h"
#include "engine/base/text.h"
#include "online/orvane_accounts.h"
#include "online/server_wait.h"
#include "rewards/boosters/booster_collection_view.h"
#include "rewards/chests/chest_system.h"
#include "shop/daily_store_item.h"
#include "shop/missing_money.h"
#include "shop/shop_user_interface.h"
#include "tutorial/tutorial_system.h"
#include "ui/popups/information_pop_up.h"

namespace game {

SYSTEM(Shop)
SYSTEM(ShopInitializationFailPopUp)

// ---- The catalogue ----

engine::Routine Shop::Initialise() {
    ShopUserInterface::ForceInitSingleton();
    if (IsInitialised) co_return;
    co_await engine::Until([] { return ContentLayer::Instance()->IsInitialised; });
    BuildData();
    // Reset before sending, so that only a reply that comes after this point ends the wait below.
    ShopDataReceived = false;
    Dispatcher::Send(MShopConfig::CMsg{.UserID = OrvaneAccounts::UserID()});
    co_await WaitForServerResponse([this] { return ShopDataReceived; }, "MShopConfig", Global::NetworkTimeOut);
    // After a timeout IsInitialised stays false, so Initialise can be called again and sends a new
    // request.
    if (!ShopDataReceived) co_return;
    if (!IAPInitialised) InitialiseIAP();
    co_await engine::Until([this] { return IAPInitialised; });
    IsInitialised = true;
}

engine::Routine Shop::Handle(MShopConfig::SMsg reply) {
    // Ends the wait in Initialise. A reply that comes after the timeout still sets IsOpen.
    ShopDataReceived = true;
    IsOpen = reply.ShopOpen;
    co_return;
}

void Shop::BuildData() {
    for (const auto& [type, table] : ContentLayer::Instance()->ContentTables) {
        auto& items = AvailableItems[type] = table->GetBaseDataList();
        // This removes records from the shop's own list, so the content table keeps those that
        // aren't for sale.
        std::erase_if(items, [](const ContentDataObject* item) { return !item->AvailableShop; });
    }
}

// The price of a nest depends on how many the player has bought already.
int Shop::GetCostParam(const ContentDataObject& item) {
    if (!dynamic_cast<const ContentIncubatorData*>(&item)) return 0;
    // Only nests with the purchasable id count. A player with three nests, two of them with that
    // id, gets 2, and PurchaseItem then asks for GetCostValue(2).
    return int(std::ranges::count_if(DataLayer::Instance()->PlayerIncubators.List(), [](const auto& incubator) {
        return incubator->PID == ContentIncubatorData::PurchaseableTID;
    }));
}

// ---- Buying ----

void Shop::PurchaseItem(const ContentDataObject& item) {
    if (TransactionPending) return;
    // typeid gives the actual class of the record, which is the key of the map. The search
    // compares addresses, so a copy of a record isn't found even if its PID is the same.
    const auto* sold = AvailableItems.Find(typeid(item));
    if (!sold || !engine::Contains(*sold, &item)) {
        engine::LogError("The shop doesn't sell " + engine::ToText(item.PID));
        return TransactionComplete.Raise({});  // shows the player an error message
    }
    // These are bought in the device's store, so they must leave before CanPay, which compares the
    // price with the player's currency in the game.
    if (dynamic_cast<const ContentPremiumData*>(&item) || dynamic_cast<const ContentBundleData*>(&item) ||
        dynamic_cast<const ContentDailySubscriptionData*>(&item))
        return PurchaseIAP(item);
    if (dynamic_cast<const ContentGachaData*>(&item)) return;  // hatcheries have a screen of their own
    const int which = GetCostParam(item);
    // Restarts from the top, so the checks and the price are worked out again after the wait. The
    // record is captured by reference and must outlive that wait.
    const auto retry = [this, &item] { PurchaseItem(item); };
    if (!CanPay({item.GetCostType(), item.TrackingID, item.GetCostValue(which), item.PID}, retry)) return;
    Begin();
    Dispatcher::Send(MShopPurchase::CMsg{.UserID = OrvaneAccounts::UserID(),
                                         .TID = item.PID,
                                         .Type = ZXObjectType::FromContent(item),
                                         .CostParameter = which});
}

void Shop::PurchaseDaily(int dailyIndex, const DailyStoreItemData& desired) {
    if (TransactionPending) return;
    const auto offers = ShopUtilities::GetDailyStoreItems(0);
    // The index is checked before it is used. Comparing with the desired offer catches a list that
    // has changed since the player saw it, also when a waiting purchase is restarted.
    const bool is_there = dailyIndex >= 0 && size_t(dailyIndex) < offers.size() &&
                          ShopUtilities::IsSame(offers[size_t(dailyIndex)], desired);
    if (!is_there || !DataLayer::Instance()->UserCurrencyData->CanPurchaseDailyItem(dailyIndex)) return SayItIsGone();
    const auto retry = [this, dailyIndex, desired] { PurchaseDaily(dailyIndex, desired); };
    // No PID is given, so the result carries 0. The name for index 2 is "Daily2".
    if (!CanPay({desired.CostType, "Daily" + engine::ToText(dailyIndex), desired.CostValue}, retry)) return;
    Begin();
    const std::string user = OrvaneAccounts::UserID();
    // Counted only after CanPay has agreed, so an attempt that waits for money isn't counted until
    // it is restarted and sent.
    Stats::LogStat(user, StatType::PurchaseDailyItem, 1);
    Dispatcher::Send(MDailyPurchase::CMsg{.UserID = user, .DailyIndex = dailyIndex, .DesiredItem = desired});
}

void Shop::PurchaseBooster(const ContentBoosterData& booster) {
    if (TransactionPending) return;
    const auto retry = [this, &booster] { PurchaseBooster(booster); };
    const std::string name = "Booster " + engine::ToText(booster.PID);
    if (!CanPay({booster.CostType, name, booster.CostValue, booster.PID}, retry)) return;
    Begin();
    Dispatcher::Send(MUserBoosterPurchase::CMsg{.UserID = OrvaneAccounts::UserID(), .BoosterPID = booster.PID});
}

void Shop::PurchaseRollable(const engine::TypeInfo& manager, const std::string& rollable, int cost, int currencyType,
                            int purchaseType) {
    if (rollable.empty() || TransactionPending) return;
    // The copy capture keeps its own rollable string, because the caller's may be gone when the
    // purchase restarts. The manager's type information is captured by reference.
    const auto retry = [=, this, &manager] { PurchaseRollable(manager, rollable, cost, currencyType, purchaseType); };
    if (!CanPay({currencyType, rollable, cost}, retry)) return;
    Begin();
    Dispatcher::Send(MShopRollablePurchase::CMsg{.UserID = OrvaneAccounts::UserID(),
                                                 .TableID = rollable,
                                                 .Type = purchaseType,
                                                 .CostType = currencyType,
                                                 .CostParameter = cost,
                                                 .RollableSource = &manager});
}

// Returns false if the player doesn't have enough money. The purchase then waits, and `retry` restarts it when they
// have it. The next purchase replaces one that is still waiting. House tokens can't be bought, so a purchase that lacks
// them doesn't wait.
bool Shop::CanPay(PendingPurchaseData purchase, std::function<void()> retry) {
    const PriceTag price{purchase.CurrencyType, purchase.PurchaseCost};
    // Both are stored before the offer is made, because its callbacks use them: ConfirmPurchase
    // runs PendingPurchase, and GiveUpPurchase reads the PID.
    PurchaseData = std::move(purchase);
    PendingPurchase = std::move(retry);
    if (OfferMissingCurrency(price, this, [this] { ConfirmPurchase(); }, [this] { GiveUpPurchase(); })) return false;
    // The purchase no longer waits for money, but PurchaseData stays, since FinishPurchase takes
    // the PID from it.
    PendingPurchase = nullptr;
    return true;
}

// Called when one of today's offers was replaced or sold while the player was looking at it, or getting the money.
void Shop::SayItIsGone() {
    // Listeners get kUserCancelled, which calls for no message of their own; the pop-up below is
    // what the player sees.
    GiveUpPurchase();
    InformationPopUp::ShowInfoPopUp("LOC_MARKET_TOO_LATE_HEADER", "LOC_MARKET_TOO_LATE_BODY", InformationType::Neutral,
                                    false);
}

void Shop::ForgetPurchase() {
    PendingPurchase = nullptr;
    PurchaseData.reset();
}

// Also tells the listeners: otherwise they could mistake the next purchase for the one that was given up.
void Shop::GiveUpPurchase() {
    // Read first, because ForgetPurchase clears it.
    const unsigned pid = PurchaseData ? PurchaseData->PID : 0;
    ForgetPurchase();
    // During a transaction nothing is raised here, since Finish will raise the event when that
    // transaction ends.
    if (!TransactionPending) TransactionComplete.Raise({.FailureReason = kUserCancelled, .PID = pid});
}

// A purchase that waits for money is given up when the player enters another screen.
void Shop::OnEnterState(State::All, State::Type) {
    // PurchaseData is also set while the server is working. Such a purchase has been sent already,
    // so changing the screen doesn't give it up.
    if (PurchaseData && !TransactionPending) GiveUpPurchase();
}

void Shop::ConfirmPurchase() {
    // Moved out before the call, because the retry goes through CanPay, which assigns
    // PendingPurchase again. Otherwise the function would be replaced while it is running.
    if (const auto retry = std::exchange(PendingPurchase, nullptr)) retry();
}

void Shop::Begin() {
    // Set before the event, so a listener that tries to buy something in response is ignored.
    TransactionPending = true;
    TransactionBegin.Raise();
}

// Completes the current step of a tutorial if it waits for this purchase, or for any.
static void TellTutorial(const std::vector<RewardData>& goods) {
    // A purchase that brought no goods is still reported once, with 0 as the id.
    if (goods.empty()) TutorialSystem::PurchaseComplete(0);
    for (const RewardData& reward : goods)
        if (reward.Quantity > 0) TutorialSystem::PurchaseComplete(reward.ObjectId);
}

void Shop::FinishPurchase(bool success, std::vector<RewardData> results) {
    Finish({.Success = success, .Results = std::move(results), .PID = PurchaseData ? PurchaseData->PID : 0});
}

// A bundle can be delivered while another purchase waits for money. That purchase must keep waiting.
void Shop::Finish(TransactionEventArgs result) {
    if (!PendingPurchase) PurchaseData.reset();
    // Cleared before the listeners are told, so that one of them can start the next purchase from
    // its callback.
    TransactionPending = false;
    if (result.Success) TellTutorial(result.Results);
    TransactionComplete.Raise(result);
}

// ---- Replies of the server ----

template <class Reply>
engine::Routine Shop::TakeGoods(Reply reply) {
    // Everything is applied before the chests are shown, so the goods don't depend on that
    // display. TransactionPending stays set until it ends, and other purchases are ignored
    // meanwhile. The contents of the chests aren't part of the results that listeners get.
    RewardReceiver::ApplyRewards(reply.Results);
    for (const SetData& chest : reply.SetResults) RewardReceiver::ApplyRewards(chest.Rewards);
    if (!reply.SetResults.empty()) {
        ServerWait::Hide();
        co_await ChestSystem::Instance()->ShowRewardsForSets(reply.SetResults);
    }
    FinishPurchase(true, reply.Results);
}

engine::Routine Shop::Handle(MShopPurchase::SMsg reply) {
    return TakeGoods(std::move(reply));
}
engine::Routine Shop::Handle(MShopRollablePurchase::SMsg reply) {
    return TakeGoods(std::move(reply));
}

engine::Routine Shop::Handle(MDailyPurchase::SMsg reply) {
    // A negative index means that the offer wasn't sold. The flag must be cleared first, or
    // GiveUpPurchase would raise no event and the listeners would keep waiting.
    if (reply.DailyIndex < 0) {
        TransactionPending = false;
        SayItIsGone();
        co_return;
    }
    RewardReceiver::ApplyRewards(reply.Results);
    // Marked before the listeners and the slot below are updated, so that they find the offer
    // sold.
    ShopUtilities::MarkSold(*DataLayer::Instance()->UserCurrencyData, reply.DailyIndex, reply.PurchaseTime);
    FinishPurchase(true, reply.Results);
    for (const auto& item : ShopUserInterface::Instance()->ShopItems)
        if (auto* slot = dynamic_cast<DailyStoreItem*>(item.Get()); slot && slot->DailyIndex == reply.DailyIndex)
            slot->Setup();
    co_return;
}

engine::Routine Shop::Handle(MUserBoosterPurchase::SMsg reply) {
    ServerWait::Hide();
    if (reply.Success) {
        RewardReceiver::ApplyReward(reply.RewardData);
        BoosterCollectionView::Instance()->OnPurchaseBooster(reply.BoosterPID, reply.ExpirationTime);
    }
    // A failure applies nothing but still ends the transaction; without this call
    // TransactionPending would stay set and block later purchases.
    FinishPurchase(reply.Success, {reply.RewardData});
    co_return;
}

// ---- When the device's store doesn't answer ----

void ShopInitializationFailPopUp::SetActive(bool active) {
    constexpr int kErrorCode = 57;
    IsActive = active;
    if (Content) Content->SetActive(active);
    // The text is needed only while the pop-up is shown, so hiding it leaves the old words.
    if (active && ErrorText) ErrorText->SetContent(Localise("LOC_SUPPORTED_ERROR_BODY", kErrorCode));
}

void ShopInitializationFailPopUp::OnClickButton() {
    UtilityMethods::QuitGame();
}

}  // namespace game
