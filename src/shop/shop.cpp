#include "shop/shop.h"

#include "content/catalogue/items.h"
#include "data/layer/data_layer.h"
#include "data/records/user_booster_data.h"
#include "data/records/user_currency_data.h"
#include "persistence/orvane_accounts.h"
#include "persistence/server_wait.h"
#include "rewards/boosters/booster_collection_view.h"
#include "rewards/reward_receiver.h"
#include "ui/frame/pop_up_handler.h"

namespace game {

SYSTEM(Shop)
SYSTEM(ShopInitializationFailPopUp)

void Shop::PurchaseBooster(const ContentBoosterData& booster) {
    if (TransactionPending) return;
    PendingBoosterPurchase = booster.PID;
    const UserCurrencyData& purse = *DataLayer::Instance()->UserCurrencyData;
    if (purse.HasSufficientCurrency(booster.CostType, booster.CostValue, 0)) return ConfirmPurchase();
    PopUpHandler::Instance()->OnCurrencyConversionSuccessEvent.Add(this, &Shop::ConfirmPurchase);
    PopUpHandler::Instance()->ShowNEC(booster.CostType, booster.CostValue - purse.GetCurrency(booster.CostType, 0));
}

void Shop::ConfirmPurchase() {
    const unsigned booster = std::exchange(PendingBoosterPurchase, 0);
    if (booster == 0) return;
    TransactionPending = true;
    ServerWait::Show();
    Dispatcher::Send(MUserBoosterPurchase::CMsg{.UserID = OrvaneAccounts::UserID(), .BoosterPID = booster});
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
    TransactionPending = false;
    TransactionComplete.Raise({.Success = reply.Success, .Results = {reply.RewardData}});
    co_return;
}

}  // namespace game
