#pragma once
// The content of the market's screen: one long column of sections, each with a heading. ShopUserInterface controls it;
// the template is "market/market".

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
        std::string Type;  // the name of a ZXObjectType
        engine::Sprite Sprite;
        DESCRIBE(ShopContent::CostTypeToSprite, fields(Type, Sprite))
    };
    engine::Ref<GachaDropRatePanel> GachaDropRates;
    engine::Ref<game::BundleInfo> BundleInfo;
    engine::Ref<engine::Object> CurrencySpawnLocation;  // where coins and gems fly from
    engine::Ref<engine::RectTransform> SafeZone;
    engine::Ref<engine::ScrollView> AnchoredScrollRect;
    std::vector<CostTypeToSprite> CostTypesToBGSprites;
    engine::Ref<engine::Text> DailyStoreRefreshTimerText;

    void GoToSection(ShopSection section);  // scrolls to its heading, or to the top if that isn't shown
    void UpdateDailyStoreTimer();
    void ShowDailyRefreshToolTip();
    engine::Sprite GetBGSpriteForCostType(int costType) const;  // may be empty

    void OnEnterState(State::Shop, State::Type previousState) override;
    void OnExitState(State::Shop, State::Type nextState) override;

    DESCRIBE(ShopContent, base(engine::Component), base(StateCameras),
             fields(GachaDropRates, BundleInfo, CurrencySpawnLocation, AnchoredScrollRect, CostTypesToBGSprites,
                    DailyStoreRefreshTimerText),
             optional(SafeZone), method(ShowDailyRefreshToolTip))

private:
    void OnListenerAwake() override;
    void OnScrolled(engine::Vec2 place);
    static ShopSection ChooseSection();

    TimerManager::TimerHandle DailyStoreRefreshTimer;
    double PreviousDailyShopTimeBLock = 0;
};

// The heading of a section. It is hidden as long as the section isn't open to the player.
class ShopHeader : public engine::Component {
public:
    ShopSection Section = ShopSection::None;
    Feature FeatureRequired = Feature::None;
    State::Type Screen;  // the screen that the heading leads to, if it is a link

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

// Announces a promotion, and how long it lasts.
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
