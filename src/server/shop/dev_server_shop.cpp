#include "server/shop/dev_server_shop.h"

#include "data/records/user_currency_data.h"
#include "data/rules/prices.h"
#include "data/util/object_type.h"
#include "server/core/dev_server_rewards.h"

namespace game {

SERVER_CLASS(DevServerShop)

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
