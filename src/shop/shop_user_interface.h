#pragma once
// The market: what is on its shelves, where on it the player wants to go, and what happens when something was sold, on
// whatever screen.
//
//   ShopUserInterface::Instance()->QueuedShopSection = ShopSection::Eggs;
//   StateManager::ChangeState<State::Shop>();

#include "content/types/states.h"
#include "core/base/listeners.h"
#include "core/record/serialisable_data_list.h"
#include "data/records/daily_store_item_data.h"
#include "engine/draw/sprite.h"
#include "engine/ui/image.h"
#include "navigation/state_handlers.h"
#include "shop/shop_section.h"

namespace game {

class BundleInfo;
class ContentBundleData;
class ContentGachaData;
class ContentMonsterData;
class CurrencyFlyUp;
class PurchaseConfirmation;
class ShopContent;
class ShopHeader;
class ShopItemBase;
class ShopPromotionBanner;
struct TransactionEventArgs;

class ShopUserInterface final
    : public ListenerHandlerSingleton<ShopUserInterface, IStateHandler<State::Shop>, IStateDataHandler<State::Shop>> {
public:
    ShopSection QueuedShopSection = ShopSection::None;  // where it opens; none: where there is news
    engine::Ref<ShopContent> ContentComponent;          // while it is loaded
    std::vector<engine::Ref<ShopItemBase>> ShopItems;
    std::vector<engine::Ref<ShopHeader>> ShopHeaders;
    std::vector<engine::Ref<ShopPromotionBanner>> ShopPromotionBanners;
    std::vector<DailyStoreItemData> DailyItemData;  // today's, while it is open
    engine::Ref<ShopItemBase> Seller;               // what he is just buying: from there it flies home

    // ---- What the player has seen ----
    bool HasSeenPID(unsigned pid) const;
    bool HasNewItem() const;  // something that the player hasn't seen yet
    bool HasPresent() const;  // something of today costs nothing
    void UpdateSeenForSection(ShopSection section);

    // ---- The shelves ----
    void UpdateShopSection(ShopSection section);
    void Refresh(unsigned pid);                       // whoever sells that record
    void UpdateHeaderVisibilty(ShopSection section);  // a heading without anything below goes, too
    void RefreshDaily();
    void ShowSubscriptionPurchased(unsigned pid);
    std::vector<const ContentBundleData*> GetActiveBundleData() const;
    game::BundleInfo* BundleInfo() const;  // null while the market isn't loaded

    // ---- Questions. Null when there is nothing to ask with ----
    engine::Ref<PurchaseConfirmation> PurchaseConfirmationPopUp;  // the last one
    PurchaseConfirmation* ShowPurchaseConfirmation(const engine::Sprite& icon, const std::string& itemName,
                                                   const std::string& purchaseCost, const std::string& quantity,
                                                   int costType, const std::string& description, bool showCurrency);
    PurchaseConfirmation* ShowPurchaseConfirmation(const engine::Sprite& icon, const std::string& itemName,
                                                   const std::string& purchaseCost, const std::string& quantity,
                                                   int costType, const std::string& description,
                                                   const ContentGachaData& gachaData,
                                                   const std::vector<unsigned>& gachaPids, bool showCurrency);
    PurchaseConfirmation* ShowPurchaseConfirmation(const engine::Sprite& icon, const std::string& itemName,
                                                   const std::string& purchaseCost, const std::string& quantity,
                                                   int costType, const std::string& description,
                                                   const std::string& title, bool showCurrency);
    PurchaseConfirmation* ShowPurchaseConfirmation(int type, const ContentMonsterData* monsterTokenData,
                                                   int rarityTokenData, const std::string& itemName,
                                                   const std::string& purchaseCost, const std::string& quantity,
                                                   int costType, bool showCurrency, const std::string& description);
    void HidePurchaseConfirmation();

    // ---- The odds of the hatcheries ----
    void ShowGachaDropRates(bool show);
    void ShowGachaDropRates(bool show, const std::vector<unsigned>& pids);
    void AddGachaDropRateInfo(const ContentGachaData& gachaData, const engine::Sprite& background);

    // What the player has just received, above whatever screen there is: a row for each thing, and coins and gems that
    // fly up from a place to where they are kept. See rewards/hud/currency_fly_up.h.
    void ShowRewardPanels(const std::vector<RewardData>& mergedRewards, float displayHeight, bool onlyDisplayIncrement,
                          float showDelay);
    engine::Routine ShowCurrencyParticles(std::vector<RewardData> rewards, engine::Ref<engine::Object> spawnLocation);

    int StateListenerPriority(State::Shop) const override { return 1; }  // before its content
    void OnEnterState(State::Shop, State::Type previousState) override;
    void OnExitState(State::Shop, State::Type nextState) override;
    engine::Routine LoadStateData() override;
    engine::Routine UnloadStateData() override;

    DESCRIBE(ShopUserInterface)

private:
    void OnAwake() override;
    void OnTransactionBegin();
    void OnTransactionComplete(const TransactionEventArgs& args);
    void SendHome(const std::vector<RewardData>& results, const engine::Ref<ShopItemBase>& seller);
    PurchaseConfirmation* Ask(const std::string& title, const std::string& purchaseCost, int costType);

    SerialisableDataList<unsigned> SeenPIDS;
    bool covers_screen_ = false;  // until the server has answered to a purchase
};

}  // namespace game
