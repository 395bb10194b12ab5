#include "server/shop/dev_server_shop.h"

#include "content/catalogue/content_layer.h"
#include "content/catalogue/shop.h"
#include "data/records/user_currency_data.h"
#include "data/rules/prices.h"
#include "data/rules/reward_strings.h"
#include "data/util/object_type.h"
#include "loot/set_tables.h"
#include "server/core/dev_server_rewards.h"

namespace game {

SERVER_CLASS(DevServerShop)

namespace {

// The chest of a set is not among the rewards.
std::vector<RewardData> WhatIsIn(const ContentDataObject& item, std::vector<SetData>& chests) {
    if (const auto* pack = dynamic_cast<const ContentShopPackData*>(&item))
        return pack->ItemsInPack.GetRewards(RewardSourceType::Shop);
    RewardData reward{.RewardType = ZXObjectType::FromContent(item),
                      .Quantity = item.QuantityValue(),
                      .ObjectId = item.PID,
                      .TrackingSource = RewardSourceType::Shop};
    if (const auto* pack = dynamic_cast<const ContentFactionPackData*>(&item)) {
        reward.RewardType = pack->Type;
        reward.ObjectId = pack->ObjectID;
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

}  // namespace

Reply<MShopPurchase> DevServerShop::Serve(MShopPurchase::CMsg request, PlayerRecords player) {
    const ContentDataObject* item =
        ContentLayer::GetDataObject(ZXObjectType::GetContentType(request.Type), request.TID);
    if (!item || !item->AvailableShop) throw Refusal(ErrorType::ItemNotAvailableForPurchase);
    const int currency = item->GetCostType(), price = item->GetCostValue(request.CostParameter);
    const auto purse = co_await player.LoadData<UserCurrencyData>();
    if (!purse->HasSufficientCurrency(currency, price, 0)) throw Refusal(ErrorType::InsufficientCurrency);

    MShopPurchase::SMsg reply;
    std::vector<RewardData> results = WhatIsIn(*item, reply.SetResults);
    results.insert(results.begin(), {.RewardType = currency,
                                     .Quantity = -price,
                                     .TrackingSource = RewardSourceType::Shop,
                                     .TrackingSourceData = item->TrackingID});
    reply.Results = co_await DevServerRewards::ApplyRewards(player, std::move(results));
    for (SetData& chest : reply.SetResults)
        chest.Rewards = co_await DevServerRewards::ApplyRewards(player, std::move(chest.Rewards));
    co_return reply;
}

Reply<MConvertCurrency> DevServerShop::Serve(MConvertCurrency::CMsg request, PlayerRecords player) {
    const auto purse = co_await player.LoadData<UserCurrencyData>();
    const std::optional<int> price = UtilityMethods::GetPriceInGems(request.DesiredType, request.DesiredQuantity);
    if (!price || !purse->HasSufficientCurrency(ZXObjectType::HardCurrency, *price, 0))
        co_return MConvertCurrency::SMsg();
    const auto change = [](int type, int quantity) {
        return RewardData{
            .RewardType = type, .Quantity = quantity, .TrackingSource = RewardSourceType::CurrencyConversion};
    };
    co_return MConvertCurrency::SMsg{.Results = co_await DevServerRewards::ApplyRewards(
                                         player, {change(ZXObjectType::HardCurrency, -*price),
                                                  change(request.DesiredType, request.DesiredQuantity)}),
                                     .Success = true};
}

Reply<MUseCurrency> DevServerShop::Serve(MUseCurrency::CMsg request, PlayerRecords player) {
    const auto purse = co_await player.LoadData<UserCurrencyData>();
    if (!purse->HasSufficientCurrency(request.RewardType, request.AmountUsed, request.PID))
        throw Refusal(ErrorType::InsufficientCurrency);
    co_await DevServerRewards::ApplyReward(
        player, {.RewardType = request.RewardType, .Quantity = -request.AmountUsed, .ObjectId = request.PID});
}

}  // namespace game
