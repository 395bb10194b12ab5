// The device's store sells bundles and subscriptions, and gems if the content has packs of them. It keeps each
// purchase, and delivers it again at every start of the game until the game confirms it. The game does that when the
// server has given the goods to the player, or when there is nothing to give. So the game may end at any moment: the
// goods are neither lost nor given twice.

#include <algorithm>

#include "content/catalogue/content_layer.h"
#include "content/catalogue/shop.h"
#include "content/localisation/localise.h"
#include "content/util/helpers.h"
#include "data/layer/data_layer.h"
#include "data/layer/reward_receiver.h"
#include "data/records/pending_transaction_confirmation.h"
#include "data/records/user_currency_data.h"
#include "data/records/user_daily_subscription_data.h"
#include "data/records/user_data.h"
#include "data/rules/stats.h"
#include "engine/base/contains.h"
#include "engine/base/log.h"
#include "navigation/state_manager.h"
#include "online/clock/timer_manager.h"
#include "online/orvane_accounts.h"
#include "online/server_wait.h"
#include "rewards/chests/chest_system.h"
#include "server/core/player_records.h"
#include "services/backend.h"
#include "shop/bundle_offers.h"
#include "shop/bundle_shop_item.h"
#include "shop/daily_subscription_items.h"
#include "shop/shop.h"
#include "shop/shop_user_interface.h"
#include "ui/popups/information_pop_up.h"

using engine::Async;
using engine::Routine;

namespace game {
namespace {

constexpr float kStoreTimeout = 12;  // seconds

template <class T>
const std::string* IdOf(const ContentDataObject& item) {
    const auto* sold = dynamic_cast<const T*>(&item);
    return sold ? &sold->ProductID : nullptr;
}

std::string ProductOf(const ContentDataObject& item) {
    for (const std::string* id :
         {IdOf<ContentPremiumData>(item), IdOf<ContentBundleData>(item), IdOf<ContentDailySubscriptionData>(item)})
        if (id) return *id;
    return {};
}

// Whether a purchase can be delivered now: not before the game has loaded, in a battle, or between two screens.
bool CanDeliver() {
    const State::Type place = StateManager::CurrentMajorState();
    return Shop::IsInitialised && DataLayer::UserDataInitialised && !StateManager::IsChangingState() &&
           (place == State::Map() || place == State::Hub());
}

bool IsOffered(const ContentBundleData& bundle) {
    const std::vector<unsigned>& watched = *DataLayer::Instance()->UserCurrencyData->WatchedLastChanceBundles;
    return bundle.Available() || engine::Contains(watched, bundle.PID);
}

template <class T, class Test>
const ContentDataObject* FirstSold(const Shop& shop, const std::string& product, Test test) {
    for (const T* item : shop.GetAvailableItemsByType<T>())
        if (item->ProductID == product && test(*item)) return item;
    return nullptr;
}

const ContentDataObject* FindSold(const Shop& shop, const std::string& product,
                                  const std::optional<PurchaseMetaData>& meta) {
    const auto always = [](const auto&) { return true; };
    const auto is_noted = [&](const ContentPersonalizedBundleData& bundle) {
        return bundle.PID == meta->BundlePID && IsOffered(bundle);
    };
    if (const auto* pack = FirstSold<ContentPremiumData>(shop, product, always)) return pack;
    if (meta)
        if (const auto* offer = FirstSold<ContentPersonalizedBundleData>(shop, product, is_noted)) return offer;
    if (const auto* bundle = FirstSold<ContentBundleData>(shop, product, IsOffered)) return bundle;
    if (const auto* paper = FirstSold<ContentDailySubscriptionData>(shop, product, always)) return paper;
    // When two bundles are delivered late, each may have got the other's `meta`. The player has bought both, so here
    // only the product counts.
    return FirstSold<ContentPersonalizedBundleData>(shop, product, IsOffered);
}

// Offers can depend on these two counters: see ContentPAUConversionData.
void CountSpending(int cost) {
    using Condition = PAUConversionCondition;
    DataLayer& records = *DataLayer::Instance();
    records.AddPAUConversionData(Condition::TotalRealMoneySpent, cost, true);
    const auto highest = records.PAUConversionData.Find(Condition::HighestRealMoneyPurchaseValue);
    if (!highest || highest->Value < cost)
        records.AddPAUConversionData(Condition::HighestRealMoneyPurchaseValue, cost, false);
}

}  // namespace

// ---- Products and prices ----

Async<void> Shop::InitialiseIAP() {
    const engine::Ref<Shop> self = this;
    std::vector<std::string> ids;
    std::vector<services::Product> goods;
    const auto offer = [&](const std::vector<const ContentDataObject*>& items) {
        for (const ContentDataObject* item : items) {
            ids.push_back(ProductOf(*item));
            goods.push_back({.id = ids.back(), .price = Localise("LOC_MARKET_SIGNATURE"), .currency = "EUR"});
        }
    };
    offer(GetAvailableItemsOfType<ContentPremiumData>());
    offer(GetAvailableItemsOfType<ContentBundleData>());
    offer(GetAvailableItemsOfType<ContentPersonalizedBundleData>());
    offer(GetAvailableItemsOfType<ContentDailySubscriptionData>());
    services::backend::SetProducts(std::move(goods));  // the price is a signature, not money
    try {
        services::Store& store = services::Store::Instance();
        co_await store.Start();
        auto products = co_await store.Products(ids);
        if (!self) co_return;
        CopyPrices(products);
        store_products_ = std::move(products);
        IAPInitialised = true;
        deliveries_ = store.OnPurchase([self](services::Purchase purchase) {
            if (self) self->Start(self->ProcessPurchase_Internal(std::move(purchase)));
        });
    } catch (const std::exception& error) {
        engine::LogError(std::string("The store isn't available: ") + error.what());
        if (self) OnStoreFailed();
    }
}

void Shop::CopyPrices(const std::vector<services::Product>& products) {
    const auto price_of = [&](const std::string& id) -> const std::string* {
        const auto found = std::ranges::find(products, id, &services::Product::id);
        return found == products.end() ? nullptr : &found->price;
    };
    const auto copy = [&](const auto& items) {
        for (const auto* item : items)
            if (const std::string* price = price_of(item->ProductID)) item->CostString = *price;
    };
    copy(GetAvailableItemsByType<ContentPremiumData>());
    copy(GetAvailableItemsByType<ContentBundleData>());
    copy(GetAvailableItemsByType<ContentPersonalizedBundleData>());
    copy(GetAvailableItemsByType<ContentDailySubscriptionData>());
    for (const auto* pack : GetAvailableItemsByType<ContentPremiumData>()) {
        const std::string& other = pack->CostComparisonProductID;
        if (other.empty() || other == pack->ProductID || !price_of(pack->ProductID)) continue;
        const std::string* price = price_of(other);
        pack->OldCostString = price ? *price : "";
    }
}

void Shop::OnStoreFailed() {
    for (const std::type_info* kind : {&typeid(ContentPremiumData), &typeid(ContentBundleData),
                                       &typeid(ContentPersonalizedBundleData), &typeid(ContentDailySubscriptionData)})
        if (auto* items = AvailableItems.Find(*kind)) items->clear();
    auto* notice = ShopInitializationFailPopUp::Instance();
    if (!notice->IsActive) notice->SetActive(true);
}

// ---- Buying ----

// Before the store sells a personal offer, the server notes its PID, because another bundle may have the same product.
// The note is still there if the game ends during the purchase.
void Shop::PurchaseIAP(const ContentDataObject& item) {
    const std::string product = ProductOf(item);
    if (IsOnItsWay(product))
        return InformationPopUp::ShowInfoPopUp("LOC_MARKET_SLOW_HEADER", "LOC_MARKET_SLOW_BODY",
                                               InformationType::Neutral, false);
    const bool is_personal = dynamic_cast<const ContentPersonalizedBundleData*>(&item);
    const PurchaseMetaData meta = {.Timestamp = TimerManager::GetTime(), .BundlePID = is_personal ? item.PID : 0};
    if (!engine::Contains(store_products_, product, &services::Product::id))
        return TransactionComplete.Raise({.PID = item.PID});
    pendingPurchaseMeta = meta;
    noted_ = [this, product, pid = item.PID, meta] { BuyAtStore(product, pid, meta); };
    at_store_.push_back(product);
    awaited_ = product;
    Begin();
    Start(WaitForStore(product, item.PID));
    Dispatcher::Send(MIAPMetaCreate::CMsg{.UserID = OrvaneAccounts::UserID(), .meta = meta});
}

bool Shop::IsOnItsWay(const std::string& productID) const {
    return engine::Contains(at_store_, productID) ||
           std::ranges::any_of(PendingIAPPurchases, [&](const auto& each) { return each.product.id == productID; });
}

Routine Shop::Handle(MIAPMetaCreate::SMsg) {
    if (const auto buy = std::exchange(noted_, nullptr)) buy();
    co_return;
}

Async<void> Shop::BuyAtStore(std::string product, unsigned pid, PurchaseMetaData meta) {
    const engine::Ref<Shop> self = this;
    std::string reason;
    try {
        co_await services::Store::Instance().Buy(product);
    } catch (const services::Cancelled&) {
        reason = kUserCancelled;
    } catch (const std::exception& error) {
        reason = error.what();
        engine::LogWarning(product + " couldn't be bought: " + reason);
    }
    if (!self || reason.empty()) co_return;  // bought: the store will deliver it
    std::erase(at_store_, product);
    Dispatcher::Send(MIAPMetaRemove::CMsg{.UserID = OrvaneAccounts::UserID(), .meta = meta});
    if (pendingPurchaseMeta && pendingPurchaseMeta->Timestamp == meta.Timestamp) pendingPurchaseMeta.reset();
    FinishAtStore(product, {.FailureReason = reason, .PID = pid});
}

// If the store takes too long, the player can continue. The product is delivered later, once the store has sold it.
Routine Shop::WaitForStore(std::string product, unsigned pid) {
    co_await engine::RealSeconds(kStoreTimeout);
    if (awaited_ != product) co_return;
    FinishAtStore(product, {.FailureReason = kUserCancelled, .PID = pid});
    InformationPopUp::ShowInfoPopUp("LOC_MARKET_SLOW_HEADER", "LOC_MARKET_SLOW_BODY", InformationType::Neutral, false);
}

bool Shop::EndWaitFor(const std::string& product) {
    if (awaited_ != product) return false;
    awaited_.clear();
    return true;
}

// Must not end another purchase that the player has started meanwhile.
void Shop::FinishAtStore(const std::string& product, TransactionEventArgs result) {
    if (EndWaitFor(product) || !TransactionPending) Finish(std::move(result));
}

// ---- Delivery ----

Routine Shop::ProcessPurchase_Internal(services::Purchase purchase) {
    PendingIAPPurchases.push_back(purchase);
    std::erase(at_store_, purchase.product.id);
    co_await engine::Until(CanDeliver);
    const std::optional<PurchaseMetaData> meta = co_await RetrievePurchaseMeta(purchase.transaction);
    pendingPurchaseMeta.reset();
    const services::Product& product = purchase.product;
    if (const ContentDataObject* item = FindSold(*this, product.id, meta)) {
        Dispatcher::Send(MIAPPurchase::CMsg{.UserID = OrvaneAccounts::UserID(),
                                            .PID = item->PID,
                                            .ProductID = product.id,
                                            .TransactionID = purchase.transaction,
                                            .CurrencyCode = product.currency,
                                            .CostCents = product.cents,
                                            .MetaID = meta ? meta->Timestamp : 0});
        co_return;
    }
    engine::LogError("ProcessPurchase: Unable to find product id: '" + product.id + "' for User ID " +
                     OrvaneAccounts::UserID());
    InformationPopUp::ShowInfoPopUp("LOC_PURCHASE_ERROR_HEADER", "LOC_SHOP_NO_PACKS", InformationType::Negative);
    ConfirmToStore(purchase.transaction);
    FinishAtStore(product.id, {});
}

// Returns the note that the server made before the purchase: the one with this transaction; otherwise the one in
// pendingPurchaseMeta; otherwise the latest one without a transaction. Returns nullopt if there is none of these.
Async<std::optional<PurchaseMetaData>> Shop::RetrievePurchaseMeta(std::string transactionID) {
    const engine::Ref<Shop> self = this;
    const PlayerRecords records(OrvaneAccounts::UserID());
    const auto open = co_await records.LoadData<PendingTransactionConfirmation>();
    std::vector<PurchaseMetaData> notes;
    for (const auto& pending : open->DataList) notes.push_back(pending->MetaData);
    records.Rollback();
    if (!self) co_return std::nullopt;
    const auto own = std::ranges::find(notes, transactionID, &PurchaseMetaData::OwningTransaction);
    if (own != notes.end()) co_return *own;
    if (pendingPurchaseMeta) {
        pendingPurchaseMeta->OwningTransaction = transactionID;
        co_return pendingPurchaseMeta;
    }
    std::ranges::stable_sort(notes, std::greater(), &PurchaseMetaData::Timestamp);
    const auto latest = std::ranges::find(notes, "", &PurchaseMetaData::OwningTransaction);
    co_return latest == notes.end() || latest->Timestamp == 0 ? std::nullopt : std::optional(*latest);
}

// The store must forget the transaction before the server does. Otherwise the goods could be given twice.
Async<void> Shop::ConfirmToStore(std::string transaction) {
    std::erase_if(PendingIAPPurchases, [&](const auto& purchase) { return purchase.transaction == transaction; });
    try {
        co_await services::Store::Instance().Confirm(transaction);
    } catch (const std::exception& error) {
        engine::LogWarning(std::string("A purchase can't be confirmed, so the store will deliver it again: ") +
                           error.what());
        co_return;
    }
    Dispatcher::Send(MIAPPurchaseConfirm::CMsg{.UserID = OrvaneAccounts::UserID(), .TransactionID = transaction});
}

namespace {

// Updates the client's record; the server has updated its own.
void NoteBought(const ContentBundleData& bundle) {
    UserCurrencyData& purse = *DataLayer::Instance()->UserCurrencyData;
    if (bundle.IsOneTimePurchase) purse.MarkBundlePurchased(bundle.OneTimePurchaseID);
    std::vector<unsigned> bought = *purse.PurchasedBundlePIDs;
    UtilityMethods::AddUnique(bought, bundle.PID);
    purse.PurchasedBundlePIDs = std::move(bought);
    BundleLastChanceSystem::Instance()->DeregisterBundle(bundle.PID);
}

// Shows the contents of a bundle in a chest, as soon as no other request to the server covers the screen. Packs of gems
// and subscriptions have no chest.
Async<void> Unpack(MIAPPurchase::SMsg reply, const ContentBundleData* bundle, bool was_awaited) {
    if (reply.SetResults.empty() && (!bundle || reply.Results.empty())) co_return;
    if (was_awaited) ServerWait::Hide();
    co_await engine::Until([] { return !ServerWait::Showing(); });
    ChestSystem& chests = *ChestSystem::Instance();
    if (!reply.SetResults.empty()) co_return co_await chests.ShowRewardsForSets(reply.SetResults);
    const std::string chest = bundle->Rewards.GetChestName();
    co_await chests.ShowRewards(chest.empty() ? "ChestBaseRare" : chest, reply.Results);
}

// The daily subscription can begin or end while the player is on the map or in the town, where its button is.
void RefreshPaperButton() {
    auto* button = DailySubscriptionButtonController::Existing();
    if (button && (StateManager::IsState<State::Map>() || StateManager::IsState<State::Hub>()))
        button->CheckDailySubscription();
}

}  // namespace

Routine Shop::Handle(MIAPPurchase::SMsg reply) {
    if (reply.InvalidReceipt) {
        const auto delivered =
            std::ranges::find(PendingIAPPurchases, reply.TransactionID, &services::Purchase::transaction);
        FinishAtStore(delivered == PendingIAPPurchases.end() ? "" : delivered->product.id,
                      {.Results = reply.Results, .PID = reply.PID});
        co_return;
    }
    ConfirmToStore(reply.TransactionID);  // the server has dealt with it, so the store may forget the purchase
    if (reply.Results.empty() && reply.SetResults.empty() && !reply.dailySubscription) {  // the player has it already
        if (awaited_ == reply.ProductID)
            FinishAtStore(reply.ProductID, {.FailureReason = kUserCancelled, .PID = reply.PID});
        co_return;
    }
    DataLayer& records = *DataLayer::Instance();
    records.UserGameData->is_pu = true;
    RewardReceiver::ApplyRewards(reply.Results);
    for (const SetData& set : reply.SetResults) RewardReceiver::ApplyRewards(set.Rewards);

    ShopUserInterface& shop = *ShopUserInterface::Instance();
    const ContentDataObject* item = ContentLayer::GetDataObject(reply.PID);
    const auto* bundle = dynamic_cast<const ContentBundleData*>(item);
    if (bundle) NoteBought(*bundle);
    if (bundle) CountSpending(bundle->RealMoneyCost);
    if (const auto* pack = dynamic_cast<const ContentPremiumData*>(item)) CountSpending(pack->RealMoneyCost);
    if (reply.dailySubscription) {
        records.UserDailySubscriptionData->AddSubscription(*reply.dailySubscription);
        shop.ShowSubscriptionPurchased(reply.dailySubscription->PID);
        RefreshPaperButton();
    }
    // End the wait before the chest is shown. Otherwise WaitForStore() could time out while the chest is open.
    const bool was_awaited = EndWaitFor(reply.ProductID);
    co_await Unpack(reply, bundle, was_awaited);
    if (was_awaited || !TransactionPending) Finish({.Success = true, .Results = reply.Results, .PID = reply.PID});
    if (bundle) shop.Refresh(bundle->PID);
}

Routine Shop::Handle(MFinishDailySubscription::SMsg reply) {
    if (!reply.Success) co_return;
    DataLayer::Instance()->UserDailySubscriptionData->RemoveSubscription(reply.RemovedDailySubscriptionPID);
    if (StateManager::IsState<State::Shop>()) ShopUserInterface::Instance()->Refresh(reply.RemovedDailySubscriptionPID);
    RefreshPaperButton();
}

}  // namespace game
