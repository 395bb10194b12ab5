#pragma once
// The content of the screen of the nests: a page of nests, the eggs in the basket, and the pop-ups. The IncubatorSystem
// runs it; the template is "nests/nests".

#include "content/types/vocabulary.h"
#include "core/base/singleton.h"
#include "engine/anim/animator.h"
#include "engine/ui/button.h"
#include "engine/ui/image.h"
#include "engine/ui/scroll_view.h"
#include "engine/ui/text.h"
#include "navigation/state_components.h"

namespace game {

class EggSellPopup;
class HatchOptionsPopUp;
class Incubator;
class IncubatorSkipPopup;
class ShopItemBase;

// One kind of egg in the basket.
class EggCollectionItem final : public engine::Component {
public:
    unsigned EggPID = 0;
    int Order = 0;  // position among all kinds, the rarest first

    void SetEggType(unsigned eggPID, int order);
    void UpdateEggCount(int count);
    void SetSiblingIndex() { GetObject()->SetSiblingIndex(Order); }
    void Tap();

    DESCRIBE(EggCollectionItem, base(engine::Component),
             fields(Count, Time, SelectionButton, ImageComponent, IconFrame), method(Tap))

private:
    engine::Ref<engine::Text> Count, Time;
    engine::Ref<engine::Button> SelectionButton;
    engine::Ref<engine::Image> ImageComponent, IconFrame;
};

// Eggs for sale right here, without the market. Hidden unless GlobalConfig::DisplayEggBundlesInIncubator is set.
class EggBundleShopInterface final : public engine::Component {
public:
    std::vector<engine::Ref<ShopItemBase>> ShopItems;  // found among its children

    void Setup();

    DESCRIBE(EggBundleShopInterface, base(engine::Component))
};

// The pictures of eggs, by their creature's element and by rarity.
class EggSpriteReference final : public MonoSingleton<EggSpriteReference> {
public:
    std::vector<engine::Sprite> LightEggs, DarkEggs, FireEggs, EarthEggs, WaterEggs;

    // Rarities are from 1 to 5; others count as the nearest. Returns an empty sprite for elements without eggs.
    engine::Sprite GetEggSprite(ElementType element, int rarity) const;

    DESCRIBE(EggSpriteReference, base(engine::Component), fields(LightEggs, DarkEggs, FireEggs, EarthEggs, WaterEggs))
};

class IncubatorContent final : public StateContentComponent<> {
public:
    std::vector<engine::Ref<Incubator>> Incubators;  // those of the current page
    engine::Ref<engine::Object> PreviousPageButton, NextPageButton;
    engine::Ref<engine::Text> PageNumber;
    engine::Ref<engine::Animator> PageAnimator;
    engine::Ref<game::HatchOptionsPopUp> HatchingOptionPopUp;
    engine::Ref<IncubatorSkipPopup> SkipPopup;
    engine::Ref<game::EggSellPopup> EggSellPopup;

    // In sell mode, SellEggAnchor is shown, with EggShopkeeper or NoEggsToSell. NoEggToIncubate, GachaBannerObj,
    // EggBundleRoot and SellModeButton are only shown outside it.
    engine::Ref<engine::Button> LeaveSellModeButton;
    engine::Ref<engine::Object> NoEggToIncubate, EggShopkeeper, NoEggsToSell, GachaBannerObj, SellEggAnchor;
    engine::Ref<engine::ScrollView> AnchoredScrollRect;
    engine::Ref<engine::Object> EggCollectionRoot;
    engine::Ref<EggBundleShopInterface> EggBundleRoot;
    engine::Ref<engine::Object> SellModeButton;

    int EggCollectionCount() const { return int(EggCollections.size()); }
    int IncubatorObjectCount() const { return int(Incubators.size()); }
    Incubator* WidgetOf(int incubatorID) const;  // null if the nest is on another page
    void RefreshEggCollection();

    // ---- Called by the buttons ----
    void PreviousPage();
    void NextPage();
    void GotoSellMode();
    void LeaveSellMode();
    void RefreshIncubators();
    void GoToGacha();

    DESCRIBE(IncubatorContent, base(engine::Component), base(StateCameras),
             fields(Incubators, PreviousPageButton, NextPageButton, PageNumber, PageAnimator, HatchingOptionPopUp,
                    SkipPopup, EggSellPopup, LeaveSellModeButton, NoEggToIncubate, EggShopkeeper, NoEggsToSell,
                    GachaBannerObj, SellEggAnchor, EggCollectionRoot, EggItemTemplate, EggBundleRoot, SellModeButton),
             optional(AnchoredScrollRect),
             method(PreviousPage, NextPage, GotoSellMode, LeaveSellMode, RefreshIncubators, GoToGacha))

private:
    engine::Ref<EggCollectionItem> EggItemTemplate;
    std::vector<engine::Ref<EggCollectionItem>> EggCollections;
};

// Sits on the page of nests, whose animation calls it when the next page must be filled.
class IncubatorAnimationEventReceiver final : public engine::Component {
public:
    void PopulateIncubators();

    DESCRIBE(IncubatorAnimationEventReceiver, base(engine::Component), method(PopulateIncubators))
};

}  // namespace game
