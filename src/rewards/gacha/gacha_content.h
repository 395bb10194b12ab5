#pragma once
// The screen of the hatcheries: advertised creatures, the list of hatcheries, and the open one, with some of its
// creatures and the buttons with their prices. GachaSystem shows and fills it; the template is "gacha/screen".

#include "content/catalogue/gachas.h"
#include "engine/ui/rect_transform.h"
#include "navigation/state_components.h"
#include "online/clock/timer_manager.h"
#include "rewards/gacha/gacha_carousel.h"
#include "rewards/gacha/gacha_drop_rates.h"
#include "rewards/gacha/gacha_item_panel.h"
#include "rewards/gacha/gacha_schedule.h"

namespace game {

class BundleItemPreview;

class GachaContent final : public StateContentComponent<> {
public:
    struct MainPanelData {
        engine::Ref<AssetStreamer> MonsterStreamer;
        engine::Ref<GachaCarousel> Promos;
        engine::Ref<engine::Object> GachaPanelRoot;
        engine::Ref<GachaItemPanel> GachaPanelTemplate;
        engine::Ref<engine::Object> GachaDropRatePanelRoot;
        engine::Ref<GachaInfoItem> GachaDropRatePanel;
        engine::Ref<game::GachaElementalSchedule> GachaElementalSchedule;
        std::vector<engine::Ref<GachaItemPanel>> GachaItems;

        DESCRIBE(GachaContent::MainPanelData, fields(Promos, GachaPanelRoot, GachaPanelTemplate, GachaDropRatePanelRoot,
                                                     GachaDropRatePanel, GachaElementalSchedule))
    };
    // The button that hatches one creature, or several at once, with its price.
    struct HatchButton {
        engine::Ref<engine::Object> TagRoot, TimerRoot;
        engine::Ref<engine::Text> TagText, HatchText, HatchCost, TimerText;
        engine::Ref<engine::Image> HatchIcon;
        // The button's three looks. Green: for money; gold: free, or for a ticket; purple: for an ad.
        engine::Ref<engine::Object> Button, GreenButton, GoldButton, PurpleButton;
        TimerManager::TimerHandle TimerHandle;

        DESCRIBE(GachaContent::HatchButton,
                 fields(TagRoot, TagText, HatchText, HatchCost, HatchIcon, Button, GreenButton, GoldButton,
                        PurpleButton),
                 optional(TimerRoot, TimerText))
    };
    struct Selected {
        engine::Ref<AssetStreamer> MonsterStreamer;
        engine::Ref<engine::Text> Heading, SubHeading;
        engine::Ref<GachaCarousel> Previews;
        // A row with icons of the creatures in Previews; a tap on an icon turns to its creature's page.
        engine::Ref<engine::Object> MonsterPreviewListRoot;
        engine::Ref<BundleItemPreview> MonsterPreviewListTemplate;
        std::vector<engine::Ref<BundleItemPreview>> MonsterPreviewListIcons;
        engine::Sprite IconNow, IconOther;  // background of the icon for the current page, and of the others
        HatchButton SingleHatch, MultiHatch;
        unsigned PreviousGacha = 0;  // the hatchery whose creatures Previews contains; 0: none

        DESCRIBE(GachaContent::Selected,
                 fields(Heading, SubHeading, Previews, MonsterPreviewListRoot, MonsterPreviewListTemplate, IconNow,
                        IconOther, SingleHatch, MultiHatch))
    };
    engine::Ref<engine::RectTransform> SafeZone;
    engine::Ref<engine::Object> MainPanel, SelectedPannel;
    engine::Ref<StateChanger> Back;
    MainPanelData MainPanelSection;
    Selected SelectedSection;

    // ---- Called by GachaSystem ----
    void Setup();
    void Refresh();
    void RefreshPromo();
    void ShowPanel(bool selected);
    void ApplySelectedGacha(const ContentGachaData& targetGacha);
    void RefreshGacahHatchButtons(const ContentGachaData& targetGacha);
    void ShowDropRates(const ContentGachaData& gacha);
    void StopMainPanelAutoScroll();
    void StopButtonTimers();
    void Cleanup();

    // ---- Called by buttons ----
    void SinglePressed();
    void MultiPressed();
    void OpenGachaForPromoMonster();
    void ShowPromoMonsterInfo();
    void ShowPreviewMonsterInfo();
    void ShowSelectedDropRates();
    void IncrementPreviewMonster();
    void DecrementPreviewMonster();

    DESCRIBE(GachaContent, base(engine::Component), base(StateCameras),
             fields(SafeZone, MainPanel, SelectedPannel, Back, MainPanelSection, SelectedSection),
             method(SinglePressed, MultiPressed, OpenGachaForPromoMonster, ShowPromoMonsterInfo, ShowPreviewMonsterInfo,
                    ShowSelectedDropRates, IncrementPreviewMonster, DecrementPreviewMonster))

private:
    using Roll = ContentGachaData::GachaRollData;
    void SetupPromoBanner();
    void SetupButton(HatchButton& button, const Roll& roll, const ContentGachaData& targetGacha, bool isMulti);
    void SetupStandardButtons(HatchButton& button, const Roll& roll);
    void OfferFilm(HatchButton& button);
    void ButtonDailyTimerUpdate();
    void ShowPossibleMonsters(const ContentGachaData& gacha);
    void ForgetIcons();
    void MarkCurrentIcon();
    void ShowInfo(const GachaMonsterPreviewContainer* page);
};

}  // namespace game
