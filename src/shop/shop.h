#pragma once
// Every purchase of the game goes through here, one at a time: things for coins and gems, today's offers, boosters, and
// the boxes that come from the device's store. A player who lacks money is asked for it first; once he has it, the
// purchase goes on by itself.
//
//   Shop::Instance()->PurchaseItem(tea);
//   Shop::Instance()->TransactionComplete.Add(this, &Stall::OnSold);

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

// How a purchase ended, and what it brought. All listeners hear of all purchases, and a box can arrive long after it
// was signed for: compare the PID to know your own.
struct TransactionEventArgs {
    bool Success = false;
    std::vector<RewardData> Results;
    std::string FailureReason;  // the store's
    unsigned PID = 0;           // of what was bought; none for one of today's things
};

class Shop final
    : public ListenerHandlerSingleton<
          Shop, IMessageHandler<MShopConfig, MsgSender::Server>, IMessageHandler<MShopPurchase, MsgSender::Server>,
          IMessageHandler<MShopRollablePurchase, MsgSender::Server>, IMessageHandler<MDailyPurchase, MsgSender::Server>,
          IMessageHandler<MUserBoosterPurchase, MsgSender::Server>, IMessageHandler<MIAPPurchase, MsgSender::Server>,
          IMessageHandler<MIAPMetaCreate, MsgSender::Server>,
          IMessageHandler<MFinishDailySubscription, MsgSender::Server>, IStateHandler<State::All>> {
public:
    static constexpr const char* kUserCancelled = "UserCancelled";  // the player needs no message then

    using TransactionEventArgs = game::TransactionEventArgs;
    engine::Event<> TransactionBegin;
    engine::Event<const TransactionEventArgs&> TransactionComplete;
    bool TransactionPending = false;

    // ---- The catalogue ----
    static inline bool IsInitialised = false;  // all that is sold is known, and the store has answered
    bool IsOpen = false;
    engine::Routine Initialise();
    void BuildData();
    // All that is sold, by the class of its record.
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

    // ---- Buying. Nothing happens while another purchase is under way ----
    void PurchaseItem(const ContentDataObject& item);
    void PurchaseDaily(int dailyIndex, const DailyStoreItemData& desired);  // what the player saw there
    void PurchaseBooster(const ContentBoosterData& booster);                // the booster begins at once
    // What a loot table gives; T is the manager that has it.
    template <class T>
    void PurchaseRollable(const std::string& rollable, int cost, int currencyType, int purchaseType) {
        PurchaseRollable(engine::TypeOf<T>(), rollable, cost, currencyType, purchaseType);
    }
    static int GetCostParam(const ContentDataObject& item);  // which of its prices counts, if it has several
    void ConfirmPurchase();                                  // begins the purchase that waits for money anew

    bool IsOnItsWay(const std::string& productID) const;  // signed for in the device's store, and not here yet

    // The player looks for so many gems in the market. As soon as he has them, he is back where he was, and the
    // purchase that waits for them goes on. Unless he has changed his mind: by a "no", by paying for something else, by
    // leaving, or by going to bed.
    void GoToMarketFirst(int gems);
    void GiveUpWish();
    static bool CanGoToMarket();

    // A purchase that waits for its money, or for the server.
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
    bool CanPay(PendingPurchaseData what, std::function<void()> again);
    void SayItIsGone();
    void ForgetPurchase();
    void GiveUpPurchase();
    engine::Routine GrantWish();
    void Begin();
    void Finish(TransactionEventArgs result);
    void FinishPurchase(bool success, std::vector<RewardData> results);  // the server has answered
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

    std::function<void()> PendingPurchase;  // the purchase that waits for money, from its start
    std::optional<PendingPurchaseData> PurchaseData;
    bool ShopDataReceived = false;

    struct Wish {
        PendingPurchaseData what;
        std::function<void()> again;  // none for what isn't a purchase: then the player is only taken back
        State::Type place;            // where he was
        double day = 0;
    };
    std::optional<Wish> wish_;

    bool IAPInitialised = false;
    services::Subscription deliveries_;
    std::vector<services::Purchase> PendingIAPPurchases;  // delivered, and not yet confirmed
    std::optional<PurchaseMetaData> pendingPurchaseMeta;  // of the purchase that was started here
    std::function<void()> noted_;                         // goes on with that purchase, once the server has noted it
    std::vector<services::Product> store_products_;       // all that the store has
    std::vector<std::string> at_store_;                   // products that were signed for and haven't arrived
    std::string awaited_;                                 // the product for which the screen is covered

    static inline const bool reset_ = engine::Loop::OnReload([] { IsInitialised = false; });
};

// Tells the player that the store doesn't answer; the game waits for it.
class ShopInitializationFailPopUp final : public MonoSingleton<ShopInitializationFailPopUp> {
public:
    bool IsActive = false;
    void SetActive(bool active);
    void OnClickButton();  // closes the game

    DESCRIBE(ShopInitializationFailPopUp, base(engine::Component), fields(Content, ErrorText), method(OnClickButton))

private:
    engine::Ref<engine::Object> Content;
    engine::Ref<engine::Text> ErrorText;
};

}  // namespace game
