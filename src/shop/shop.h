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

class Shop final : public ListenerHandlerSingleton<Shop, IMessageHandler<MUserBoosterPurchase, MsgSender::Server>> {
public:
    static inline bool IsInitialised = false;  // the store has answered

    engine::Routine Initialise() {
        NOT_BUILT("the offers");
        IsInitialised = true;
        co_return;
    }

    // One purchase of it, for what it costs.
    void PurchaseItem(const ContentDataObject& item) {
        NOT_BUILT("buying");
        TransactionComplete.Raise({});
    }
    // It begins at once. Who lacks the money is asked for it first.
    void PurchaseBooster(const ContentBoosterData& booster);
    bool TransactionPending = false;
    engine::Event<const TransactionEventArgs&> TransactionComplete;

    DESCRIBE(Shop)

private:
    void ConfirmPurchase();
    engine::Routine Handle(MUserBoosterPurchase::SMsg reply) override;

    unsigned PendingBoosterPurchase = 0;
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
