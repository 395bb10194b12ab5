#pragma once
// What is on the screen of the market: one long column of shelves, each under its heading. The ShopUserInterface runs
// it; the template is "market/market".

#include "content/types/states.h"
#include "data/rules/feature_controller.h"
#include "engine/ui/image.h"
#include "engine/ui/rect_transform.h"
#include "engine/ui/scroll_view.h"
#include "engine/ui/text.h"
#include "navigation/state_components.h"
#include "online/clock/timer_manager.h"
#include "shop/shop_section.h"

namespace game {

class BundleInfo;
class ContentDataObject;
class GachaDropRatePanel;

class ShopContent final : public StateContentComponent<IStateHandler<State::Shop>> {
public:
    struct CostTypeToSprite {
        std::string Type;  // of a ZXObjectType
        engine::Sprite Sprite;
        DESCRIBE(ShopContent::CostTypeToSprite, fields(Type, Sprite))
    };
    engine::Ref<GachaDropRatePanel> GachaDropRates;
    engine::Ref<game::BundleInfo> BundleInfo;
    engine::Ref<engine::Object> CurrencySpawnLocation;  // from where coins set out that nobody has sold
    engine::Ref<engine::RectTransform> SafeZone;
    engine::Ref<engine::ScrollView> AnchoredScrollRect;
    std::vector<CostTypeToSprite> CostTypesToBGSprites;
    engine::Ref<engine::Text> DailyStoreRefreshTimerText;

    void GoToSection(ShopSection section);  // the top, where that has no heading
    void UpdateDailyStoreTimer();
    void ShowDailyRefreshToolTip();
    engine::Sprite GetBGSpriteForCostType(int costType) const;  // may be none

    void OnEnterState(State::Shop, State::Type previousState) override;
    void OnExitState(State::Shop, State::Type nextState) override;

    DESCRIBE(ShopContent, base(engine::Component), base(StateCameras),
             fields(GachaDropRates, BundleInfo, CurrencySpawnLocation, SafeZone, AnchoredScrollRect,
                    CostTypesToBGSprites, DailyStoreRefreshTimerText),
             method(ShowDailyRefreshToolTip))

private:
    void OnListenerAwake() override;
    void OnScrolled(engine::Vec2 place);
    static ShopSection ChooseSection();

    TimerManager::TimerHandle DailyStoreRefreshTimer;
    double PreviousDailyShopTimeBLock = 0;
};

// The heading of a shelf. It shows when what is below it is open to the player.
class ShopHeader : public engine::Component {
public:
    ShopSection Section = ShopSection::None;
    Feature FeatureRequired = Feature::None;
    State::Type Screen;  // that it leads to, where the shelf is one by itself

    virtual void Setup();

    DESCRIBE(ShopHeader, base(engine::Component), fields(Section, FeatureRequired, Screen))
};

DESCRIBED_ENUM(Faction, Spike, Amber, None)

class ShopFactionHeader final : public ShopHeader {
public:
    Faction faction = Faction::None;

    void Setup() override;

    DESCRIBE(ShopFactionHeader, base(ShopHeader), fields(faction))
};

// Says that something is cheaper, and for how long.
class ShopPromotionBanner : public engine::Component {
public:
    engine::Ref<engine::Object> TimerRoot;
    engine::Ref<engine::Text> TimerText;
    unsigned PromoReferencePID = 0;
    ShopSection SectionToRefresh = ShopSection::None;

    virtual void Setup();
    void UpdateTimerText();
    virtual void Cleanup();

    DESCRIBE(ShopPromotionBanner, base(engine::Component),
             fields(TimerRoot, TimerText, PromoReferencePID, SectionToRefresh))

private:
    const ContentDataObject* ReferenceSaleItem = nullptr;
    TimerManager::TimerHandle PromoTimerHandle;
};

}  // namespace game
