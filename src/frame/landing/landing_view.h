#pragma once
// The news: a pop-up with up to four areas, each of which has a row of panels that turn by themselves. The player opens
// it from the menu at the top. After an update of the game, it opens by itself, except for beginners.
//
// The default panels are in assets/templates/news/news.json. The configuration (ClientConfig::LandingPanels) can add
// panels from bundles, remove panels, and limit them to a period.

#include <vector>

#include "core/base/listeners.h"
#include "engine/core/event.h"
#include "engine/ui/scroll_view.h"
#include "frame/auto_open_screen.h"
#include "frame/landing/landing_view_panel.h"
#include "navigation/state_handlers.h"
#include "ui/scroll/carousel_scroll_rect.h"
#include "ui/scroll/scroll_index_dots.h"

namespace game {

DESCRIBED_ENUM(PanelAreas, Top, Left, Right, Bottom, Count)

// An area of the news. PanelRoots is indexed by PanelAreas.
struct LandingViewPanelRoot {
    PanelAreas Area = PanelAreas::Top;
    engine::Ref<engine::RectTransform> PanelRoot;
    engine::Ref<engine::ScrollView> ScrollRect;
    engine::Ref<CarouselScrollRect> CarouselScrollController;
    engine::Ref<ScrollIndexDotsController> ScrollDotController;
    engine::Ref<engine::RectTransform> DisabledDefaultPanelStorage;  // parent of the panels that aren't shown
    std::vector<engine::Ref<LandingViewPanel>> DefaultPanels;        // those that the template has switched on
    std::vector<engine::Ref<LandingViewPanel>> Panels;               // the panels that are shown

    DESCRIBE(LandingViewPanelRoot,
             fields(Area, PanelRoot, ScrollRect, CarouselScrollController, ScrollDotController,
                    DisabledDefaultPanelStorage),
             optional(DefaultPanels))
};

class LandingView final
    : public ListenerHandlerSingleton<LandingView, IStateHandler<State::All>, IMajorStateTransitionHandler<State::Hub>,
                                      IMajorStateTransitionHandler<State::Map>> {
public:
    engine::Event<> OnShowLanding, OnHideLanding;
    void ShowPopup();
    void HidePopup();
    void OnExitState(State::All, State::Type nextState) override;
    engine::Ref<engine::RectTransform> PopupRoot;

    // PauseCarouselTimer() keeps the area of that panel from turning by itself, until ResumeCarouselTimer().
    void PauseCarouselTimer(const std::string& panelID);
    void ResumeCarouselTimer(const std::string& panelID);

    bool IsInitialised() const { return is_initialised_; }
    std::vector<LandingViewPanelRoot> PanelRoots;

    engine::Routine LoadData();
    engine::Routine UnloadData();
    engine::Routine LoadPanels(LandingPanelCfg panelData, int index);
    void PopulatePanels();

    // Load and unload the panels. Both do nothing when the player goes from the map to the hub or back.
    engine::Routine PostLoadMajorStateData() override;
    engine::Routine PostUnloadMajorStateData() override;

    DESCRIBE(LandingView, base(engine::Component), fields(PopupRoot, PanelRoots), method(ShowPopup, HidePopup))

private:
    struct InstantiatedPanel {
        engine::Ref<engine::Object> object;
        std::string asset;
    };

    static void FindDefaultPanels(LandingViewPanelRoot& root);
    static void HidePanel(const LandingViewPanelRoot& root, LandingViewPanel& panel);
    static void ApplyCommand(LandingViewPanelRoot& root, const LandingPanelCfg& panelData);
    void AddPanel(engine::Ref<engine::Object> original, const LandingPanelCfg& panelData, int index);
    engine::Routine LoadFromServer(LandingPanelCfg panelData, int index);

    std::vector<InstantiatedPanel> InstantiatedPanels;
    bool is_initialised_ = false;
    int loads_ = 0;  // changes at each load and unload, so that a panel that arrives too late is recognised
};

class ShowLandingButton final : public ListenerHandlerSingleton<ShowLandingButton>, public IAutoOpenScreen {
public:
    bool IsAnyAnnouncement();  // true once for each new version, but not for beginners
    void ShowAnnouncement();

    bool AutoOpen() override {
        ShowAnnouncement();
        return true;
    }

    DESCRIBE(ShowLandingButton)
};

}  // namespace game
