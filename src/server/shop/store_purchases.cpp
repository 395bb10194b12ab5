// Purchases in the device's store. The store delivers a purchase again until it is confirmed. So each transaction is
// stored in the same write as its goods, which are then given only once.

#include <algorithm>

#include "content/catalogue/content_layer.h"
#include "content/catalogue/shop.h"
#include "content/types/object_type.h"
#include "data/records/pending_rewards_data.h"
#include "data/records/pending_transaction_confirmation.h"
#include "data/records/user_currency_data.h"
#include "data/records/user_daily_subscription_data.h"
#include "data/records/user_data.h"
#include "data/rules/lookup.h"
#include "data/rules/loot_rewards.h"
#include "data/rules/shop_rules.h"
#include "engine/base/contains.h"
#include "engine/base/text.h"
#include "loot/set_tables.h"
#include "online/analytics_system.h"
#include "online/clock/timer_manager.h"
#include "server/core/client_copy.h"
#include "server/core/dev_server_pending_rewards.h"
#include "server/core/dev_server_rewards.h"
#include "server/shop/dev_server_shop.h"

namespace game {
namespace {

constexpr double kOneDay = 86400;

// Returns the last matching bundle in the catalogue. A bundle whose time is over is still sold if the player has seen
// it and not turned it down since.
template <class T, class Test>
const T* FindBundle(Test is_meant, const UserCurrencyData& purse) {
    const T* found = nullptr;
    // MAddLastChanceBundle adds to this list and MRemoveLastChanceBundle takes from it, both in
    // dev_server_offers.cpp.
    const auto& watched = *purse.WatchedLastChanceBundles;
    for (const auto& [pid, bundle] : ContentLayer::GetTableContents<T>())
        if (is_meant(*bundle) && (bundle->Available() || engine::Contains(watched, pid))) found = bundle;
    return found;
}

// Returns null if the product isn't sold. A store may add something to its id, so an exact match is only preferred.
const ContentDataObject* FindProduct(const MIAPPurchase::CMsg& request, const UserCurrencyData& purse) {
    // All four kinds of product are searched for an exact match before a partial one is accepted.
    // With products "gems_1" and "gems_10", a request for "gems_10" also contains "gems_1"; the
    // first pass makes sure that the right one is found.
    for (const bool exactly : {true, false}) {
        const auto is_sold = [&](const auto& item) {
            const std::string& id = item.ProductID;
            // An item without a product ID must be skipped, since an empty text is contained in
            // every request.
            return item.AvailableShop && !id.empty() &&
                   (exactly ? request.ProductID == id : engine::Contains(request.ProductID, id));
        };
        if (const auto* pack = UtilityMethods::FirstRecord<ContentPremiumData>(is_sold)) return pack;
        if (const auto* item = UtilityMethods::FirstRecord<ContentDailySubscriptionData>(is_sold)) return item;
        // A PID of 0 names no bundle, so the product ID alone decides. Any other PID must match
        // too.
        const auto is_bundle = [&](const ContentBundleData& bundle) {
            return (request.PID == 0 || request.PID == bundle.PID) && is_sold(bundle);
        };
        if (const auto* bundle = FindBundle<ContentBundleData>(is_bundle, purse)) return bundle;
        // A personalized bundle is sold only if the request names its PID; the product ID isn't
        // enough.
        const auto is_personal = [&](const ContentPersonalizedBundleData& bundle) {
            return request.PID == bundle.PID && is_sold(bundle);
        };
        if (const auto* bundle = FindBundle<ContentPersonalizedBundleData>(is_personal, purse)) return bundle;
    }
    return nullptr;
}

engine::Async<void> GiveGems(PlayerRecords player, const ContentPremiumData& pack, MIAPPurchase::SMsg& reply) {
    reply.Results = co_await DevServerRewards::ApplyRewards(player, {{.RewardType = ZXObjectType::HardCurrency,
                                                                      .Quantity = pack.QuantityValue(),
                                                                      .TrackingSource = RewardSourceType::Shop,
                                                                      .TrackingSourceData = pack.TrackingID}});
}

// Gives a reward immediately, and one for each day, which appears in the stash on that day and is removed a day later.
engine::Async<void> GiveSubscription(PlayerRecords player, const ContentDailySubscriptionData& item,
                                     MIAPPurchase::SMsg& reply) {
    // Read once, so that the subscription and all its parcels count from the same moment.
    const double now = TimerManager::GetTime();
    const auto own = co_await player.LoadData<UserDailySubscriptionData>();
    const DailySubscription subscription = {item.PID, now, now + item.Duration};
    own->AddSubscription(subscription);
    own->SetDirty();
    reply.dailySubscription = subscription;
    reply.Results = co_await DevServerRewards::ApplyRewards(
        player, item.InstantReward.GetRewards(RewardSourceType::DailySubscription));

    RecordList<PendingRewardsData> parcels;
    // Rounds down: a duration of 2592000 seconds gives 30 parcels, and one of less than a day
    // gives none.
    const int days = int(item.Duration / kOneDay);
    // Starts at 1 because the instant reward above covers the day of purchase. The reward of day 1
    // has its ExpirationTime at now + 86400, when it appears, and its RemovalTime at now + 172800,
    // just when that of day 2 appears.
    for (int day = 1; day <= days; ++day)
        for (RewardData reward : UtilityMethods::GetDailyRewards(item, day)) {
            reward.ExpirationTime = now + day * kOneDay;
            reward.RemovalTime = reward.ExpirationTime + kOneDay;
            reward.RemovalSpan = 0;
            reward.TrackingSource = RewardSourceType::DailySubscription;
            auto& parcel = *parcels.emplace_back(std::make_shared<PendingRewardsData>());
            parcel.PID = DevServerPendingRewards::GetNewPID();
            parcel.Message = engine::ToText(day) + "/" + engine::ToText(days) + " ";
            parcel.SetPendingReward(std::move(reward));
        }
    if (!parcels.empty()) co_await DevServerPendingRewards::StashIt(player, std::move(parcels));
}

engine::Async<void> GiveBundle(PlayerRecords player, const ContentBundleData& bundle, MIAPPurchase::SMsg& reply) {
    std::vector<RewardData> results;
    // A bundle of type Rolltable lists its items, and sets among them become chests in the reply.
    // Any other bundle describes its rewards itself, and may name a chest for the client.
    if (bundle.Rewards.RewardType == RewardType::Rolltable) {
        for (const ContentDataObject* item : bundle.BundleItems) {
            if (const auto* set = dynamic_cast<const ContentSetData*>(item))
                reply.SetResults.push_back(SetTables::Instance()->GetSetData(*set, 0, 1));
            else
                results.push_back({.RewardType = ZXObjectType::FromContent(*item),
                                   .Quantity = item->QuantityValue(),
                                   .ObjectId = item->PID,
                                   .TrackingSource = RewardSourceType::Bundle,
                                   .TrackingSourceData = bundle.TrackingID});
        }
    } else {
        results = bundle.Rewards.GetRewards(RewardSourceType::Bundle, bundle.InterfaceName);
        reply.ChestName = bundle.Rewards.GetChestName();
    }
    reply.Results = co_await DevServerRewards::ApplyRewards(player, std::move(results));
    for (SetData& set : reply.SetResults) {
        // Overwrites the source from the set tables, so that these rewards are tracked as part of
        // the bundle.
        for (RewardData& reward : set.Rewards) reward.TrackingSource = RewardSourceType::Bundle;
        set.Rewards = co_await DevServerRewards::ApplyRewards(player, std::move(set.Rewards));
    }

    const auto purse = co_await player.LoadData<UserCurrencyData>();
    // HasItAlready looks for this mark when another purchase of the bundle arrives.
    if (bundle.IsOneTimePurchase) purse->MarkBundlePurchased(bundle.OneTimePurchaseID);
    std::vector<unsigned> bought = *purse->PurchasedBundlePIDs;
    // A bundle that is bought repeatedly is listed once.
    if (!engine::Contains(bought, bundle.PID)) bought.push_back(bundle.PID);
    purse->PurchasedBundlePIDs = std::move(bought);
}

// Gives the goods according to the kind of product and fills in the reply. A personalized bundle
// is a ContentBundleData too, so it first ends its offer and then goes on to GiveBundle like the
// others.
engine::Async<void> Give(PlayerRecords player, const ContentDataObject& product, MIAPPurchase::SMsg& reply) {
    if (const auto* pack = dynamic_cast<const ContentPremiumData*>(&product))
        co_return co_await GiveGems(player, *pack, reply);
    if (const auto* item = dynamic_cast<const ContentDailySubscriptionData*>(&product))
        co_return co_await GiveSubscription(player, *item, reply);
    if (dynamic_cast<const ContentPersonalizedBundleData*>(&product)) {
        // The entry is kept with time 0 instead of being erased. FindOffer in
        // dev_server_offers.cpp then still finds a one-time offer among those seen, while a
        // repeatable one no longer runs and may start again.
        const auto end = [pid = product.PID](UserCurrencyData& purse) {  // ends the offer
            purse.PersonalizedBundlesSeenTime[pid] = {.PID = pid, .Time = 0};
        };
        end(*co_await player.LoadData<UserCurrencyData>());
        ChangeClientCopy(player, &DataLayer::UserCurrencyData, end);
    }
    // The cast to a reference throws if the product is of another kind. FindProduct returns only
    // the kinds handled here.
    co_await GiveBundle(player, dynamic_cast<const ContentBundleData&>(product), reply);
}

// If the store was slow, the player may have paid twice for a bundle that is sold only once.
bool HasItAlready(const ContentDataObject& product, const UserCurrencyData& purse) {
    // Gems and subscriptions aren't bundles, so they can be bought again at any time.
    const auto* bundle = dynamic_cast<const ContentBundleData*>(&product);
    return bundle && bundle->IsOneTimePurchase && purse.HasPurchasedBundle(bundle->OneTimePurchaseID);
}

// Adds an open transaction, one whose TransactionID is still empty, to the player's list. The
// pointer returned shares the record with the list, so callers fill it in afterwards.
engine::Async<std::shared_ptr<PendingTransactionConfirmation>> AddTransaction(PlayerRecords player) {
    auto transaction = NewRecord<PendingTransactionConfirmation>();
    transaction->ID = co_await player.NextID<PendingTransactionConfirmation>(1);
    (co_await player.LoadData<PendingTransactionConfirmation>())->Add(transaction);
    co_return transaction;
}

// Stores that the transaction has been delivered.
engine::Async<void> MarkDelivered(PlayerRecords player, MIAPPurchase::CMsg request) {
    const auto open = co_await player.LoadData<PendingTransactionConfirmation>();
    const auto is_meant = [&](const auto& transaction) {
        // Timestamp serves as the key that links a purchase to the metadata stored for it.
        // Transactions already delivered are passed over.
        return transaction->TransactionID->empty() && transaction->MetaData.Timestamp == request.MetaID;
    };
    // Without a MetaID, or without a match for it, the transaction gets a new record, because a
    // repeated delivery must be recognised in that case too.
    auto found = open->DataList.end();
    if (request.MetaID != 0) found = std::ranges::find_if(open->DataList, is_meant);
    const auto transaction = found == open->DataList.end() ? co_await AddTransaction(player) : *found;
    transaction->MetaData.OwningTransaction = request.TransactionID;
    // From here on the record counts as delivered: the purchase handler compares this ID with that
    // of each new request.
    transaction->TransactionID = request.TransactionID;
}

}  // namespace

Reply<MIAPPurchase> DevServerShop::Serve(MIAPPurchase::CMsg request, PlayerRecords player) {
    // FindProduct searches the catalogue. Before that is loaded, a product that is sold could be
    // taken for an unknown one.
    co_await engine::Until([] { return ContentLayer::Instance()->IsInitialised; });
    const auto open = co_await player.LoadData<PendingTransactionConfirmation>();
    MIAPPurchase::SMsg reply{.TransactionID = request.TransactionID, .PID = request.PID};
    const bool delivered = std::ranges::any_of(
        open->DataList, [&](const auto& known) { return known->TransactionID == request.TransactionID; });
    const auto purse = co_await player.LoadData<UserCurrencyData>();
    const ContentDataObject* product = FindProduct(request, *purse);
    // A transaction already delivered passes even if its product is no longer sold, so that the
    // client still gets an answer it can finish with.
    if (!delivered && !product) {
        reply.InvalidReceipt = true;  // the store keeps the purchase, until the product is sold again
        co_return reply;
    }
    reply.ProductID = request.ProductID;  // lets the client end its wait for this product
    // The order matters: product may be null if the transaction was delivered, and then
    // HasItAlready isn't called.
    if (delivered || HasItAlready(*product, *purse)) co_return reply;
    co_await Give(player, *product, reply);
    // Must stay in the same write as Give. If only the goods were stored, the next delivery would
    // give them again; if only the mark were, the player would never get them.
    co_await MarkDelivered(player, request);
    (co_await player.LoadData<UserData>())->is_pu = true;
    // Reports only purchases that have been stored. Repeated deliveries have returned above, so
    // they aren't counted again. The request is copied because this runs later.
    player.AfterPush([=] {
        AnalyticsSystem::TrackPremiumPurchase(request.ProductID, request.PID, request.CurrencyCode, request.CostCents);
    });
    co_return reply;
}

// Stores the metadata under an open transaction, which MarkDelivered later finds by its timestamp.
Reply<MIAPMetaCreate> DevServerShop::Serve(MIAPMetaCreate::CMsg request, PlayerRecords player) {
    (co_await AddTransaction(player))->MetaData = request.meta;
    co_return MIAPMetaCreate::SMsg{};
}

Reply<MIAPMetaRemove> DevServerShop::Serve(MIAPMetaRemove::CMsg request, PlayerRecords player) {
    const auto open = co_await player.LoadData<PendingTransactionConfirmation>();
    // Removes only open transactions. One that has been delivered must stay, even with the same
    // timestamp, until it is confirmed.
    std::erase_if(open->DataList, [&](const auto& transaction) {
        return transaction->TransactionID->empty() && transaction->MetaData.Timestamp == request.meta.Timestamp;
    });
    co_return MIAPMetaRemove::SMsg{};
}

// Ends the life of a delivered transaction. Its record is what identifies a repeated delivery, so
// the confirmation must not come while the store may still deliver the purchase. An unknown ID
// removes nothing.
Reply<MIAPPurchaseConfirm> DevServerShop::Serve(MIAPPurchaseConfirm::CMsg request, PlayerRecords player) {
    const auto open = co_await player.LoadData<PendingTransactionConfirmation>();
    std::erase_if(open->DataList,
                  [&](const auto& transaction) { return transaction->TransactionID == request.TransactionID; });
}

}  // namespace game
