#pragma once
// The daily subscription, also called "the paper": bought once, it brings something each day for a while. While it
// isn't running, the market sells it, and a button on the map and in the hub leads there (once the market is open).

#include "core/base/listeners.h"
#include "navigation/state_handlers.h"
#include "online/clock/timer_manager.h"
#include "shop/shop_item_base.h"

namespace game {

class ContentDailySubscriptionData;

// Tells the player that the subscription has been bought.
class SubscriptionPurchasedPopUp final : public engine::Component {
public:
    void Show(std::function<void()> cancelButtonAction);
    void Hide() { GetObject()->SetActive(false); }

    DESCRIBE(SubscriptionPurchasedPopUp, base(engine::Component), fields(SubscriptionDetailsText, CancelButton),
             optional(BGButton))

private:
    engine::Ref<engine::Text> SubscriptionDetailsText;
    engine::Ref<engine::Button> BGButton, CancelButton;
};

class DailySubscriptionShopItem final : public ShopItemBase {
public:
    engine::Ref<game::SubscriptionPurchasedPopUp> SubscriptionPurchasedPopup;

    void Setup() override;
    void SetButtonText() override;
    void PurchaseItemInternal() override;
    void OnPurchaseCancelled() override;
    void Cleanup() override;
    void OnClickToolTip(bool active);
    void ShowToolTip() { OnClickToolTip(true); }

    DESCRIBE(DailySubscriptionShopItem, base(ShopItemBase), fields(infoText),
             optional(QuantityText, CurrencyIconImage, SubscriptionInfoPopup, SubscriptionPurchasedPopup),
             method(ShowToolTip))

private:
    void ShowWhatItBrings();
    void UpdateTimerText(double expiryTime);
    void ClearTimer();
    void HandleTransactionComplete(const TransactionEventArgs& args);

    const ContentDailySubscriptionData* DailySubscriptionData = nullptr;
    engine::Ref<engine::Text> infoText;
    engine::Ref<engine::Object> SubscriptionInfoPopup;
    TimerManager::TimerHandle TimeHandler;
};

class DailySubscriptionButtonController final
    : public ListenerHandlerSingleton<DailySubscriptionButtonController, IStateHandler<State::Map>,
                                      IStateHandler<State::Hub>> {
public:
    void CheckDailySubscription();
    void OnButtonClick();

    void OnEnterState(State::Map, State::Type) override { CheckDailySubscription(); }
    void OnExitState(State::Map, State::Type) override { Leave(); }
    void OnEnterState(State::Hub, State::Type) override { CheckDailySubscription(); }
    void OnExitState(State::Hub, State::Type) override { Leave(); }

    DESCRIBE(DailySubscriptionButtonController, base(engine::Component), fields(ButtonObj, ContentPID),
             method(OnButtonClick))

private:
    void Leave();
    void UpdateTimer(double expiryTime);
    void ClearTimer();

    engine::Ref<engine::Object> ButtonObj;
    RowNumber ContentPID;
    TimerManager::TimerHandle TimeHandler;
};

}  // namespace game
