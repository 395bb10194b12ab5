/*
 * Sells catalogue items, loot table rolls and daily offers, and exchanges or uses up currencies. A
 * sale works out goods and price, checks the purse, and hands DevServerRewards one list in which
 * the payment, if there is one, stands before the goods as a reward with a negative quantity. Most
 * failed checks throw a Refusal, but a daily offer that is gone and a conversion that can't be
 * made get an ordinary reply that says so. The handlers for the device's store belong to the same
 * class and are in store_purchases.cpp.
 */
#include "server/shop/dev_server_shop.h"

#include <algorithm>

#include "content/catalogue/content_layer.h"
#include "content/catalogue/items.h"
#include "content/catalogue/shop.h"
#include "content/types/object_type.h"
#include "data/records/player_incubator_data.h"
#include "data/records/user_currency_data.h"
#include "data/rules/loot_rewards.h"
#include "data/rules/prices.h"
#include "data/rules/reward_strings.h"
#include "data/rules/shop_utilities.h"
#include "engine/base/text.h"
#include "loot/set_tables.h"
#include "online/clock/timer_manager.h"
#include "server/core/dev_server_rewards.h"

namespace game {

SERVER_CLASS(DevServerShop)

namespace {

// Returns the rewards in an item. If the item is a ContentFactionPackData with a set, adds that to `chests` instead.
std::vector<RewardData> ContentsOf(const ContentDataObject& item, std::vector<SetData>& chests) {
    // A shop pack gives the rewards listed in it. For other items, the item itself is the reward,
    // as built below.
    if (const auto* pack = dynamic_cast<const ContentShopPackData*>(&item))
        return pack->ItemsInPack.GetRewards(RewardSourceType::Shop);
    RewardData reward{.RewardType = ZXObjectType::FromContent(item),
                      .Quantity = item.QuantityValue(),
                      .ObjectId = item.PID,
                      .TrackingSource = RewardSourceType::Shop};
    // A faction pack is a wrapper: type and object ID come from what it holds, while the quantity
    // remains the pack's own.
    if (const auto* pack = dynamic_cast<const ContentFactionPackData*>(&item)) {
        reward.RewardType = pack->Type;
        reward.ObjectId = pack->ObjectID;
        // A set goes into a chest of its own, so the returned list stays empty and the caller
        // gives the chest's rewards separately.
        if (pack->Type == ZXObjectType::Set) {
            if (const auto* set = ContentLayer::GetDataObject<ContentSetData>(pack->ObjectID))
                chests.push_back(SetTables::Instance()->GetSetData(*set, 0, 1));
            return {};
        }
        if (pack->Type == ZXObjectType::Monster)
            if (const auto monster = UtilityMethods::GenerateMonsterInitialistionData(pack->ObjectID, 0, 0, false))
                reward.RewardMetaData = engine::ToJson(*monster);
    }
    return {reward};
}

// An ad or a free offer takes nothing from the purse, so the daily purchase adds no payment for
// it.
bool IsMoney(int type) {
    return type != ZXObjectType::Ad && type != ZXObjectType::Free;
}

// The price of a nest depends on how many the player has bought. The server counts them, and doesn't trust the client.
engine::Async<int> CostParameterOf(PlayerRecords player, const ContentDataObject& item, int requested) {
    if (!dynamic_cast<const ContentIncubatorData*>(&item)) co_return requested;
    const auto incubators = co_await player.LoadData<PlayerIncubatorData>();
    // Counts the nests owned before this purchase. With two of them the parameter is 2, which sets
    // the price of the third. Nests with another PID don't raise the price.
    co_return int(std::ranges::count_if(incubators->DataList, [](const auto& incubator) {
        return incubator->PID == ContentIncubatorData::PurchaseableTID;
    }));
}

struct DailyOffer {
    DailyStoreItemData slot;
    double time;  // stored as the time of the purchase
};

// Also finds yesterday's offers, because the request may have been sent just before midnight. Such a purchase is stored
// for yesterday, so that today's offer is still for sale.
std::optional<DailyOffer> FindOffer(int index, const DailyStoreItemData& desired, const UserCurrencyData& purse) {
    // Today comes first. If today's offer matches but is already bought, the search ends there:
    // going on to yesterday could sell the same thing again if both days had it in the same slot.
    for (const int day : {0, -1}) {
        const auto offers = ShopUtilities::GetDailyStoreItems(day);
        // The index comes from the request. It is compared with 0 before the cast, because size_t
        // would turn -1 into a huge number. An index that today's list doesn't have may still
        // exist in yesterday's.
        if (index < 0 || size_t(index) >= offers.size() || !ShopUtilities::IsSame(offers[size_t(index)], desired))
            continue;
        if (!purse.CanPurchaseDailyItem(index, day)) break;  // already bought
        // GetTimeBlock() - 1 falls just before the current block, so MarkSold books the purchase
        // under yesterday.
        return DailyOffer{offers[size_t(index)],
                          day == 0 ? TimerManager::GetTime() : ShopUtilities::GetTimeBlock() - 1};
    }
    return std::nullopt;
}

}  // namespace

Reply<MShopPurchase> DevServerShop::Serve(MShopPurchase::CMsg request, PlayerRecords player) {
    const ContentDataObject* item =
        ContentLayer::GetDataObject(ZXObjectType::GetContentType(request.Type), request.TID);
    if (!item || !item->AvailableShop) throw Refusal(ErrorType::ItemNotAvailableForPurchase);
    const int parameter = co_await CostParameterOf(player, *item, request.CostParameter);
    const int currency = item->GetCostType(), price = item->GetCostValue(parameter);
    const auto purse = co_await player.LoadData<UserCurrencyData>();
    if (!purse->HasSufficientCurrency(currency, price, 0)) throw Refusal(ErrorType::InsufficientCurrency);

    MShopPurchase::SMsg reply;
    std::vector<RewardData> results = ContentsOf(*item, reply.SetResults);
    // A price of 50 enters the list as -50. It goes through the same call as the goods, ahead of
    // them.
    results.insert(results.begin(), {.RewardType = currency,
                                     .Quantity = -price,
                                     .TrackingSource = RewardSourceType::Shop,
                                     .TrackingSourceData = item->TrackingID});
    reply.Results = co_await DevServerRewards::ApplyRewards(player, std::move(results));
    // ContentsOf has put the sets here without giving anything yet. The reply then carries what
    // ApplyRewards returns for each chest.
    for (SetData& chest : reply.SetResults)
        chest.Rewards = co_await DevServerRewards::ApplyRewards(player, std::move(chest.Rewards));
    co_return reply;
}

Reply<MShopConfig> DevServerShop::Serve(MShopConfig::CMsg, PlayerRecords) {
    co_await engine::Until([] { return ContentLayer::Instance()->IsInitialised; });
    co_return MShopConfig::SMsg{.ShopOpen = IsOpen};
}

Reply<MShopRollablePurchase> DevServerShop::Serve(MShopRollablePurchase::CMsg request, PlayerRecords player) {
    const std::string_view manager = request.RollableSource ? request.RollableSource->Name() : "";
    auto rolled = UtilityMethods::GetRewardsFromTableManager(manager, request.TableID,
                                                             {.rewardSource = RewardSourceType::EggShop});
    // A roll that failed and an empty one are both refused before any payment is made.
    if (!rolled || rolled->Rewards.empty()) throw Refusal(ErrorType::ItemNotAvailableForPurchase);
    const auto purse = co_await player.LoadData<UserCurrencyData>();
    // A price below 1 is refused because the payment is its negative: -5 would become a gain of 5.
    if (request.CostParameter < 1 || !purse->HasSufficientCurrency(request.CostType, request.CostParameter, 0))
        throw Refusal(ErrorType::InsufficientCurrency);
    std::vector<RewardData> results = std::move(rolled->Rewards);
    results.insert(results.begin(), {.RewardType = request.CostType,
                                     .Quantity = -request.CostParameter,
                                     .TrackingSource = RewardSourceType::Shop,
                                     .TrackingSourceData = request.TableID});
    co_return MShopRollablePurchase::SMsg{.Results =
                                              co_await DevServerRewards::ApplyRewards(player, std::move(results))};
}

Reply<MDailyPurchase> DevServerShop::Serve(MDailyPurchase::CMsg request, PlayerRecords player) {
    const auto purse = co_await player.LoadData<UserCurrencyData>();
    const std::optional<DailyOffer> offer = FindOffer(request.DailyIndex, request.DesiredItem, *purse);
    if (!offer) co_return MDailyPurchase::SMsg{.DailyIndex = -1};  // no longer on offer, or already bought
    const auto& [slot, time] = *offer;
    if (!purse->HasSufficientCurrency(slot.CostType, slot.CostValue, 0)) throw Refusal(ErrorType::InsufficientCurrency);
    // Uses the time from FindOffer, not the current one, so that yesterday's offer doesn't use up
    // today's slot. Price and goods come from the server's slot; the item in the request only
    // served to find it.
    ShopUtilities::MarkSold(*purse, request.DailyIndex, time);
    std::vector<RewardData> results;
    if (IsMoney(slot.CostType))
        results.push_back({.RewardType = slot.CostType,
                           .Quantity = -slot.CostValue,
                           .TrackingSource = RewardSourceType::DailyShop,
                           .TrackingSourceData = "Daily" + engine::ToText(request.DailyIndex)});
    results.push_back(slot.Reward);
    co_return MDailyPurchase::SMsg{.DailyIndex = request.DailyIndex,
                                   .Results = co_await DevServerRewards::ApplyRewards(player, std::move(results)),
                                   .PurchaseTime = time};
}

Reply<MConvertCurrency> DevServerShop::Serve(MConvertCurrency::CMsg request, PlayerRecords player) {
    const auto purse = co_await player.LoadData<UserCurrencyData>();
    const std::optional<int> price = UtilityMethods::GetPriceInGems(request.DesiredType, request.DesiredQuantity);
    // The order matters: the price is read only after the test that there is one.
    if (request.DesiredQuantity < 1 || !price || !purse->HasSufficientCurrency(ZXObjectType::HardCurrency, *price, 0))
        co_return MConvertCurrency::SMsg();
    const auto change = [](int type, int quantity) {
        return RewardData{
            .RewardType = type, .Quantity = quantity, .TrackingSource = RewardSourceType::CurrencyConversion};
    };
    // Both sides of the exchange go into one call. If 100 of a currency cost 5 gems, the list
    // holds -5 gems and then +100 of that currency.
    co_return MConvertCurrency::SMsg{.Results = co_await DevServerRewards::ApplyRewards(
                                         player, {change(ZXObjectType::HardCurrency, -*price),
                                                  change(request.DesiredType, request.DesiredQuantity)}),
                                     .Success = true};
}

Reply<MUseCurrency> DevServerShop::Serve(MUseCurrency::CMsg request, PlayerRecords player) {
    const auto purse = co_await player.LoadData<UserCurrencyData>();
    // The amount is negated below, so anything under 1 would add to the purse or do nothing. The
    // PID is part of the check, as it is of the deduction.
    if (request.AmountUsed < 1 || !purse->HasSufficientCurrency(request.RewardType, request.AmountUsed, request.PID))
        throw Refusal(ErrorType::InsufficientCurrency);
    co_await DevServerRewards::ApplyReward(
        player, {.RewardType = request.RewardType, .Quantity = -request.AmountUsed, .ObjectId = request.PID});
}

}  // namespace game
