#include "shop/shop.h"

#include <algorithm>

#include "content/catalogue/items.h"
#include "data/layer/data_layer.h"
#include "data/records/user_booster_data.h"
#include "data/records/user_currency_data.h"
#include "data/util/object_type.h"
#include "monsters/player_incubator_data.h"
#include "persistence/orvane_accounts.h"
#include "persistence/server_wait.h"
#include "rewards/boosters/booster_collection_view.h"
#include "rewards/chests/chest_system.h"
#include "rewards/reward_receiver.h"
#include "tutorial/tutorial_system.h"
#include "ui/frame/pop_up_handler.h"

namespace game {

SYSTEM(Shop)
SYSTEM(ShopInitializationFailPopUp)

void Shop::PurchaseItem(const ContentDataObject& item) {
    if (TransactionPending) return;
    const int type = ZXObjectType::FromContent(item);
    if (!item.AvailableShop || type == ZXObjectType::Invalid) {
        engine::LogError("The shop doesn't sell " + engine::ToText(item.PID));
        return TransactionComplete.Raise({});
    }
    // Each nest costs more than the one before.
    int owned = 0;
    if (dynamic_cast<const ContentIncubatorData*>(&item))
        owned = int(std::ranges::count_if(DataLayer::Instance()->PlayerIncubators.List(), [](const auto& incubator) {
            return incubator->PID == ContentIncubatorData::PurchaseableTID;
        }));
    Buy(item.GetCostType(), item.GetCostValue(owned), [pid = item.PID, type, owned] {
        Dispatcher::Send(
            MShopPurchase::CMsg{.UserID = OrvaneAccounts::UserID(), .TID = pid, .Type = type, .CostParameter = owned});
    });
}

void Shop::PurchaseBooster(const ContentBoosterData& booster) {
    if (TransactionPending) return;
    Buy(booster.CostType, booster.CostValue, [pid = booster.PID] {
        Dispatcher::Send(MUserBoosterPurchase::CMsg{.UserID = OrvaneAccounts::UserID(), .BoosterPID = pid});
    });
}

// What was given up for lack of money is forgotten here.
void Shop::Buy(int currency, int price, std::function<void()> request) {
    PendingPurchase = std::move(request);
    const UserCurrencyData& purse = *DataLayer::Instance()->UserCurrencyData;
    if (purse.HasSufficientCurrency(currency, price, 0)) return ConfirmPurchase();
    PopUpHandler::Instance()->OnCurrencyConversionSuccessEvent.Add(this, &Shop::ConfirmPurchase);
    PopUpHandler::Instance()->ShowNEC(currency, price - purse.GetCurrency(currency, 0));
}

void Shop::ConfirmPurchase() {
    const auto request = std::exchange(PendingPurchase, nullptr);
    if (!request) return;
    TransactionPending = true;
    ServerWait::Show();
    request();
}

void Shop::Finish(bool success, std::vector<RewardData> results) {
    TransactionPending = false;
    TransactionComplete.Raise({.Success = success, .Results = std::move(results)});
}

engine::Routine Shop::Handle(MShopPurchase::SMsg reply) {
    ServerWait::Hide();
    for (const RewardData& reward : reply.Results) {
        RewardReceiver::ApplyReward(reward);
        if (reward.Quantity > 0) TutorialSystem::PurchaseComplete(reward.ObjectId);
    }
    for (const SetData& chest : reply.SetResults) RewardReceiver::ApplyRewards(chest.Rewards);
    if (!reply.SetResults.empty()) co_await ChestSystem::Instance()->ShowRewardsForSets(reply.SetResults);
    Finish(true, reply.Results);
}

engine::Routine Shop::Handle(MUserBoosterPurchase::SMsg reply) {
    ServerWait::Hide();
    if (reply.Success) {
        RewardReceiver::ApplyReward(reply.RewardData);
        UserBoosterData& boosters = *DataLayer::Instance()->UserBoosterData;
        boosters.RemoveActiveBooster(reply.BoosterPID);  // one that had run out makes room
        boosters.AddActiveBooster(reply.BoosterPID);
        BoosterCollectionView::Instance()->OnPurchaseBooster(reply.BoosterPID);
    }
    Finish(reply.Success, {reply.RewardData});
    co_return;
}

}  // namespace game
