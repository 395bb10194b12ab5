#pragma once
// Controls the market: what its sections show, and at which one it opens. Also shows the results of purchases on other
// screens.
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
class PurchaseConfirmation;
class ShopContent;
class ShopHeader;
class ShopItemBase;
class ShopPromotionBanner;
struct TransactionEventArgs;

class ShopUserInterface final
    : public ListenerHandlerSingleton<ShopUserInterface, IStateHandler<State::Shop>, IStateDataHandler<State::Shop>> {
public:
    ShopSection QueuedShopSection = ShopSection::None;  // where the market opens; None: see ShopContent::ChooseSection
    engine::Ref<ShopContent> ContentComponent;          // null while the market isn't loaded
    std::vector<engine::Ref<ShopItemBase>> ShopItems;
    std::vector<engine::Ref<ShopHeader>> ShopHeaders;
    std::vector<engine::Ref<ShopPromotionBanner>> ShopPromotionBanners;
    std::vector<DailyStoreItemData> DailyItemData;  // today's offers, while the market is open

    // ---- What the player has seen ----
    bool HasSeenPID(unsigned pid) const;
    bool HasNewItem() const;  // something that the player hasn't seen yet; false while the market isn't loaded
    bool HasPresent() const;  // one of today's offers is free, and the player hasn't taken it yet
    void UpdateSeenForSection(ShopSection section);

    // ---- The sections ----
    void UpdateShopSection(ShopSection section);
    void Refresh(unsigned pid);                       // updates items with this content; no-op outside the market
    void UpdateHeaderVisibilty(ShopSection section);  // hides the heading if nothing below it is shown
    void RefreshDaily();
    void ShowSubscriptionPurchased(unsigned pid);
    std::vector<const ContentBundleData*> GetActiveBundleData() const;
    game::BundleInfo* BundleInfo() const;  // null while the market isn't loaded

    // ---- Confirmations. Null if the pop-up can't be opened ----
    engine::Ref<PurchaseConfirmation> PurchaseConfirmationPopUp;  // the last one that was opened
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

    // Show what the player has just received, above any screen: as a row for each reward, or as coins and gems that fly
    // from a place to where they are kept. See rewards/hud/currency_fly_up.h.
    void ShowRewardPanels(const std::vector<RewardData>& mergedRewards, float displayHeight = 0.85f,
                          bool onlyDisplayIncrement = true, float showDelay = 0.5f);
    engine::Routine ShowCurrencyParticles(std::vector<RewardData> rewards, engine::Ref<engine::Object> spawnLocation);
    void ShowGains(const std::vector<RewardData>& rewards, const engine::Ref<engine::Object>& from);  // both

    int StateListenerPriority(State::Shop) const override { return 1; }  // called before ShopContent
    void OnEnterState(State::Shop, State::Type previousState) override;
    void OnExitState(State::Shop, State::Type nextState) override;
    engine::Routine LoadStateData() override;
    engine::Routine UnloadStateData() override;

    DESCRIBE(ShopUserInterface)

private:
    void OnAwake() override;
    void OnTransactionBegin();
    void OnTransactionComplete(const TransactionEventArgs& args);
    PurchaseConfirmation* Ask(const std::string& title, const std::string& purchaseCost, int costType);

    SerialisableDataList<unsigned> SeenPIDS;
    bool covers_screen_ = false;  // for a purchase that hasn't ended yet
};

}  // namespace game
