#pragma once
// The screen of the shop, and where on it the player wants to go.

#include "core/base/singleton.h"
#include "engine/base/not_built.h"
#include "engine/draw/sprite.h"
#include "engine/scene/reference.h"

namespace game {

class PurchaseConfirmation;
struct RewardData;

enum class ShopSection { SoftCurrency = 0, HardCurrency = 1, Bundles = 3, Keys = 9, WildTokens = 10 };

class BundleInfoPanel final : public engine::Component {
public:
    void Hide() { GetObject()->SetActive(false); }
};

class ShopContent final : public engine::Component {
public:
    engine::Ref<BundleInfoPanel> BundleInfo;
    void GoToSection(ShopSection section) { NOT_BUILT("the shop"); }
};

class ShopUserInterface final : public MonoSingleton<ShopUserInterface> {
public:
    ShopSection QueuedShopSection = ShopSection::SoftCurrency;  // where it opens
    engine::Ref<ShopContent> ContentComponent;                  // while it is loaded
    void ShowGachaDropRates(bool show) { NOT_BUILT("the odds in the shop"); }

    // What the player has just received, above whatever screen there is: a row for each thing, and coins and gems that
    // fly up from a place to where they are kept. See rewards/hud/currency_fly_up.h.
    void ShowRewardPanels(const std::vector<RewardData>& mergedRewards, float displayHeight, bool onlyDisplayIncrement,
                          float showDelay);
    engine::Routine ShowCurrencyParticles(std::vector<RewardData> rewards, engine::Ref<engine::Object> spawnLocation);

    // Asks before a purchase. Null when there is nothing to ask with.
    PurchaseConfirmation* ShowPurchaseConfirmation(const engine::Sprite& icon, const std::string& itemName,
                                                   const std::string& purchaseCost, const std::string& quantity,
                                                   int costType, const std::string& description, bool showCurrency);

    DESCRIBE(ShopUserInterface)
};

}  // namespace game
