#pragma once
// What is offered for coins, gems and real money. The store behind the last one belongs to the device.

#include "core/base/dispatcher.h"
#include "core/base/listeners.h"
#include "data/messages/shop.h"
#include "engine/base/not_built.h"
#include "engine/core/event.h"
#include "rewards/reward_data.h"

namespace game {

class ContentBoosterData;
class ContentDataObject;

// How a purchase ended, and what it brought.
struct TransactionEventArgs {
    bool Success = false;
    std::vector<RewardData> Results;
    std::string FailureReason;
};

class Shop final : public ListenerHandlerSingleton<Shop, IMessageHandler<MShopPurchase, MsgSender::Server>,
                                                   IMessageHandler<MUserBoosterPurchase, MsgSender::Server>> {
public:
    static inline bool IsInitialised = false;  // the store has answered

    engine::Routine Initialise() {
        NOT_BUILT("the offers");
        IsInitialised = true;
        co_return;
    }

    // One purchase of it, for what it costs. Who lacks the money is asked for it first.
    void PurchaseItem(const ContentDataObject& item);
    void PurchaseBooster(const ContentBoosterData& booster);  // it begins at once
    bool TransactionPending = false;
    engine::Event<const TransactionEventArgs&> TransactionComplete;

    DESCRIBE(Shop)

private:
    void Buy(int currency, int price, std::function<void()> request);
    void ConfirmPurchase();
    void Finish(bool success, std::vector<RewardData> results);
    engine::Routine Handle(MShopPurchase::SMsg reply) override;
    engine::Routine Handle(MUserBoosterPurchase::SMsg reply) override;

    std::function<void()> PendingPurchase;  // sends it, once it can be paid
    static inline const bool reset_ = engine::Loop::OnReload([] { IsInitialised = false; });
};

// Tells the player that the store doesn't answer; the game waits for it.
class ShopInitializationFailPopUp final : public MonoSingleton<ShopInitializationFailPopUp> {
public:
    bool IsActive = false;
    void SetActive(bool active) {
        NOT_BUILT("the message about the store");
        IsActive = active;
    }

    DESCRIBE(ShopInitializationFailPopUp)
};

}  // namespace game
