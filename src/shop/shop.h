#pragma once
// Buys items, today's offers, boosters, and what the device's store sells, one at a time. (The hatcheries take their
// price themselves: see GachaSystem.) If the player lacks coins or gems, the purchase waits until they have got more,
// or have given up.
//
//   Shop::Instance()->PurchaseItem(tea);
//   Shop::Instance()->TransactionComplete.Add(this, &ShopPackItem::OnTransactionComplete);

#include "content/catalogue/reward_data.h"
#include "core/base/dispatcher.h"
#include "core/base/listeners.h"
#include "data/messages/shop.h"
#include "engine/core/event.h"
#include "engine/ui/text.h"
#include "navigation/state_handlers.h"
#include "services/store.h"

namespace game {

class ContentBoosterData;
class ContentDataObject;

// The result of a purchase. Every listener gets the results of all purchases, and a bundle can be delivered long after
// it was bought: compare the PID to find your own.
struct TransactionEventArgs {
    bool Success = false;
    std::vector<RewardData> Results;
    std::string FailureReason;  // from the device's store, or kUserCancelled; may be empty
    unsigned PID = 0;           // of what was bought; 0 for today's offers, loot tables and unknown products
};

class Shop final
    : public ListenerHandlerSingleton<
          Shop, IMessageHandler<MShopConfig, MsgSender::Server>, IMessageHandler<MShopPurchase, MsgSender::Server>,
          IMessageHandler<MShopRollablePurchase, MsgSender::Server>, IMessageHandler<MDailyPurchase, MsgSender::Server>,
          IMessageHandler<MUserBoosterPurchase, MsgSender::Server>, IMessageHandler<MIAPPurchase, MsgSender::Server>,
          IMessageHandler<MIAPMetaCreate, MsgSender::Server>,
          IMessageHandler<MFinishDailySubscription, MsgSender::Server>, IStateHandler<State::All>> {
public:
    static constexpr const char* kUserCancelled = "UserCancelled";  // a FailureReason that needs no message

    using TransactionEventArgs = game::TransactionEventArgs;
    engine::Event<> TransactionBegin;
    engine::Event<const TransactionEventArgs&> TransactionComplete;
    bool TransactionPending = false;

    // ---- The catalogue ----
    static inline bool IsInitialised = false;  // the catalogue is complete, and the store has answered
    bool IsOpen = false;
    engine::Routine Initialise();
    void BuildData();
    // Everything that is sold, by the class of its record.
    engine::OrderedMap<std::type_index, std::vector<const ContentDataObject*>> AvailableItems;
    template <class T>
    std::vector<const ContentDataObject*> GetAvailableItemsOfType() const {
        const auto* items = AvailableItems.Find(typeid(T));
        return items ? *items : std::vector<const ContentDataObject*>();
    }
    template <class T>
    std::vector<const T*> GetAvailableItemsByType() const {
        std::vector<const T*> items;
        for (const ContentDataObject* item : GetAvailableItemsOfType<T>())
            items.push_back(dynamic_cast<const T*>(item));
        return items;
    }

    // ---- Buying. Purchases are no-ops while TransactionPending is set ----
    void PurchaseItem(const ContentDataObject& item);
    void PurchaseDaily(int dailyIndex, const DailyStoreItemData& desired);  // desired: the offer that the player saw
    void PurchaseBooster(const ContentBoosterData& booster);                // also starts the booster
    // Buys a roll of a loot table. T is the manager that has the table.
    template <class T>
    void PurchaseRollable(const std::string& rollable, int cost, int currencyType, int purchaseType) {
        PurchaseRollable(engine::TypeOf<T>(), rollable, cost, currencyType, purchaseType);
    }
    static int GetCostParam(const ContentDataObject& item);  // the index of its current price, if it has several
    void ConfirmPurchase();                                  // restarts the purchase that waits for money

    // Whether the player is buying the product in the device's store, or has bought it there and hasn't got it yet.
    bool IsOnItsWay(const std::string& productID) const;

    // A purchase that waits for the player's money, or for the server.
    struct PendingPurchaseData {
        int CurrencyType = 0;
        std::string PurchaseName;
        int PurchaseCost = 0;
        unsigned PID = 0;
    };
    bool HasPendingPurchaseData() const { return PurchaseData.has_value(); }

    void OnEnterState(State::All, State::Type previousState) override;

    DESCRIBE(Shop)

private:
    void PurchaseRollable(const engine::TypeInfo& manager, const std::string& rollable, int cost, int currencyType,
                          int purchaseType);
    bool CanPay(PendingPurchaseData purchase, std::function<void()> retry);
    void SayItIsGone();
    void ForgetPurchase();
    void GiveUpPurchase();
    void Begin();
    void Finish(TransactionEventArgs result);
    void FinishPurchase(bool success, std::vector<RewardData> results);  // called when the server has replied
    bool EndWaitFor(const std::string& product);                         // true if the player was waiting for it
    void FinishAtStore(const std::string& product, TransactionEventArgs result);
    template <class Reply>
    engine::Routine TakeGoods(Reply reply);

    engine::Routine Handle(MShopConfig::SMsg reply) override;
    engine::Routine Handle(MShopPurchase::SMsg reply) override;
    engine::Routine Handle(MShopRollablePurchase::SMsg reply) override;
    engine::Routine Handle(MDailyPurchase::SMsg reply) override;
    engine::Routine Handle(MUserBoosterPurchase::SMsg reply) override;

    // ---- The device's store: device_store.cpp ----
    engine::Async<void> InitialiseIAP();
    void CopyPrices(const std::vector<services::Product>& products);
    void OnStoreFailed();
    void PurchaseIAP(const ContentDataObject& item);
    engine::Async<void> BuyAtStore(std::string product, unsigned pid, PurchaseMetaData meta);
    engine::Routine WaitForStore(std::string product, unsigned pid);
    engine::Routine ProcessPurchase_Internal(services::Purchase purchase);
    engine::Async<std::optional<PurchaseMetaData>> RetrievePurchaseMeta(std::string transactionID);
    engine::Async<void> ConfirmToStore(std::string transaction);
    engine::Routine Handle(MIAPMetaCreate::SMsg reply) override;
    engine::Routine Handle(MIAPPurchase::SMsg reply) override;
    engine::Routine Handle(MFinishDailySubscription::SMsg reply) override;

    std::function<void()> PendingPurchase;  // restarts the purchase that waits for money
    std::optional<PendingPurchaseData> PurchaseData;
    bool ShopDataReceived = false;

    bool IAPInitialised = false;
    services::Subscription deliveries_;
    std::vector<services::Purchase> PendingIAPPurchases;  // delivered, but not yet given to the player
    std::optional<PurchaseMetaData> pendingPurchaseMeta;  // of the latest purchase; empty after a failure or delivery
    std::function<void()> noted_;                         // buys at the store; called when the server has replied
    std::vector<services::Product> store_products_;       // everything that the store sells
    std::vector<std::string> at_store_;                   // ids of products that are being bought, or not delivered yet
    std::string awaited_;                                 // id of the product that the player waits for; empty: none

    static inline const bool reset_ = engine::Loop::OnReload([] { IsInitialised = false; });
};

// Tells the player that the market can't open, mostly because the device's store doesn't answer. The game doesn't start
// without the market, so the only button quits.
class ShopInitializationFailPopUp final : public MonoSingleton<ShopInitializationFailPopUp> {
public:
    bool IsActive = false;
    void SetActive(bool active);
    void OnClickButton();  // quits the game

    DESCRIBE(ShopInitializationFailPopUp, base(engine::Component), fields(Content, ErrorText), method(OnClickButton))

private:
    engine::Ref<engine::Object> Content;
    engine::Ref<engine::Text> ErrorText;
};

}  // namespace game
