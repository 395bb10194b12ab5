#pragma once
// What is on the screen of the nests: a page of them, the eggs that wait in the basket, and the pop-ups. The
// IncubatorSystem runs it; the template is "nests/nests".

#include "content/types/vocabulary.h"
#include "core/base/singleton.h"
#include "engine/anim/animator.h"
#include "engine/ui/button.h"
#include "engine/ui/image.h"
#include "engine/ui/pointer_events.h"
#include "engine/ui/scroll_view.h"
#include "engine/ui/text.h"
#include "navigation/state_components.h"

namespace game {

class EggSellPopup;
class HatchOptionsPopUp;
class Incubator;
class IncubatorSkipPopup;
class ShopItemBase;

// One kind of egg in the basket. Whoever would rather carry one to a nest than tap it may do so.
class EggCollectionItem final : public engine::Component, public engine::IDragHandler {
public:
    unsigned EggPID = 0;
    int Order = 0;  // among all kinds, the rarest first

    void SetEggType(unsigned eggPID, int order);
    void UpdateEggCount(int count);
    void SetSiblingIndex() { GetObject()->SetSiblingIndex(Order); }
    void Tap();

    void OnBeginDrag(const engine::PointerEventData&) override {}
    void OnDrag(const engine::PointerEventData& event) override;
    void OnEndDrag(const engine::PointerEventData& event) override;
    void OnDisable() override { PutBack(); }  // of a screen that is left meanwhile

    DESCRIBE(EggCollectionItem, base(engine::Component),
             fields(Count, Time, SelectionButton, ImageComponent, IconFrame), method(Tap))

private:
    void PutBack();
    engine::Vec3 WayOf(const engine::PointerEventData& event) const;

    engine::Ref<engine::Text> Count, Time;
    engine::Ref<engine::Button> SelectionButton;
    engine::Ref<engine::Image> ImageComponent, IconFrame;
};

// Eggs to buy without a walk to the market, where GlobalConfig::DisplayEggBundlesInIncubator allows it.
class EggBundleShopInterface final : public engine::Component {
public:
    std::vector<engine::Ref<ShopItemBase>> ShopItems;  // all below it

    void Setup();

    DESCRIBE(EggBundleShopInterface, base(engine::Component))
};

// What an egg looks like, by the element of who is in it and by rarity.
class EggSpriteReference final : public MonoSingleton<EggSpriteReference> {
public:
    std::vector<engine::Sprite> LightEggs, DarkEggs, FireEggs, EarthEggs, WaterEggs;

    engine::Sprite GetEggSprite(ElementType element, int rarity) const;  // from GlobalConfig::RarityMin; may be empty

    DESCRIBE(EggSpriteReference, base(engine::Component), fields(LightEggs, DarkEggs, FireEggs, EarthEggs, WaterEggs))
};

class IncubatorContent final : public StateContentComponent<> {
public:
    std::vector<engine::Ref<Incubator>> Incubators;  // of one page
    engine::Ref<engine::Object> PreviousPageButton, NextPageButton;
    engine::Ref<engine::Text> PageNumber;
    engine::Ref<engine::Animator> PageAnimator;
    engine::Ref<game::HatchOptionsPopUp> HatchingOptionPopUp;
    engine::Ref<IncubatorSkipPopup> SkipPopup;
    engine::Ref<game::EggSellPopup> EggSellPopup;

    // Some of these show only while eggs are sold, some only while they aren't.
    engine::Ref<engine::Button> LeaveSellModeButton;
    engine::Ref<engine::Object> NoEggToIncubate, EggShopkeeper, NoEggsToSell, GachaBannerObj, SellEggAnchor;
    engine::Ref<engine::ScrollView> AnchoredScrollRect;
    engine::Ref<engine::Object> EggCollectionRoot;
    engine::Ref<EggBundleShopInterface> EggBundleRoot;
    engine::Ref<engine::Object> ChangeAllButton, SellModeButton;

    int EggCollectionCount() const { return int(EggCollections.size()); }
    int IncubatorObjectCount() const { return int(Incubators.size()); }
    Incubator* WidgetOf(int incubatorID) const;  // null when it is on another page
    void RefreshEggCollection();
    unsigned FirstEgg() const;  // in the basket; 0 when it is empty
    void RefreshChores();  // what can be done with all eggs and nests: each button shows while it has something to do

    // ---- Its buttons ----
    void PreviousPage();
    void NextPage();
    void GotoSellMode();
    void LeaveSellMode();
    void RefreshIncubators();
    void GoToGacha();
    void ChangeAll();

    DESCRIBE(IncubatorContent, base(engine::Component), base(StateCameras),
             fields(Incubators, PreviousPageButton, NextPageButton, PageNumber, PageAnimator, HatchingOptionPopUp,
                    SkipPopup, EggSellPopup, LeaveSellModeButton, NoEggToIncubate, EggShopkeeper, NoEggsToSell,
                    GachaBannerObj, SellEggAnchor, AnchoredScrollRect, EggCollectionRoot, EggItemTemplate,
                    EggBundleRoot, ChangeAllButton, SellModeButton),
             method(PreviousPage, NextPage, GotoSellMode, LeaveSellMode, RefreshIncubators, GoToGacha, ChangeAll))

private:
    engine::Ref<EggCollectionItem> EggItemTemplate;
    std::vector<engine::Ref<EggCollectionItem>> EggCollections;
};

// On the page that turns: its animation says when the other nests are to be seen.
class IncubatorAnimationEventReceiver final : public engine::Component {
public:
    void PopulateIncubators();

    DESCRIBE(IncubatorAnimationEventReceiver, base(engine::Component), method(PopulateIncubators))
};

}  // namespace game
