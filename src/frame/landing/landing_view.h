#pragma once
// The news: a sheet over the map and the hub with up to four areas, each a row of panels that turn by themselves. The
// player opens it from the menu at the top; after an update of the game it opens by itself.
//
// Its own panels stand in assets/templates/news/news.json. The configuration (ClientConfig::LandingPanels) adds others
// from bundles, takes some away, and says from when until when.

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

// One area. Its place in the list says which.
struct LandingViewPanelRoot {
    PanelAreas Area = PanelAreas::Top;
    engine::Ref<engine::RectTransform> PanelRoot;
    engine::Ref<engine::ScrollView> ScrollRect;
    engine::Ref<CarouselScrollRect> CarouselScrollController;
    engine::Ref<ScrollIndexDotsController> ScrollDotController;
    engine::Ref<engine::RectTransform> DisabledDefaultPanelStorage;  // where those wait that don't show
    std::vector<engine::Ref<LandingViewPanel>> DefaultPanels;        // what stands in the template
    std::vector<engine::Ref<LandingViewPanel>> Panels;               // what shows

    DESCRIBE(LandingViewPanelRoot, fields(Area, PanelRoot, ScrollRect, CarouselScrollController, ScrollDotController,
                                          DisabledDefaultPanelStorage, DefaultPanels))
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

    // Holds the area of that panel on its page while the player is busy with it.
    void PauseCarouselTimer(const std::string& panelID);
    void ResumeCarouselTimer(const std::string& panelID);

    bool IsInitialised() const { return is_initialised_; }
    std::vector<LandingViewPanelRoot> PanelRoots;

    engine::Routine LoadData();
    engine::Routine UnloadData();
    engine::Routine LoadPanels(LandingPanelCfg panelData, int index);
    void PopulatePanels();

    // Between the map and the hub nothing changes.
    engine::Routine PostLoadMajorStateData() override;
    engine::Routine PostUnloadMajorStateData() override;

    DESCRIBE(LandingView, base(engine::Component), fields(PopupRoot, PanelRoots), method(ShowPopup, HidePopup))

private:
    struct InstantiatedPanel {
        engine::Ref<engine::Object> object;
        std::string asset;
    };

    static void FindDefaultPanels(LandingViewPanelRoot& root);
    static void Park(const LandingViewPanelRoot& root, LandingViewPanel& panel);
    static void ApplyCommand(LandingViewPanelRoot& root, const LandingPanelCfg& panelData);
    void TakeIn(engine::Ref<engine::Object> original, const LandingPanelCfg& panelData, int index);
    engine::Routine LoadFromServer(LandingPanelCfg panelData, int index);

    std::vector<InstantiatedPanel> InstantiatedPanels;
    bool is_initialised_ = false;
    int loads_ = 0;  // what arrives for an earlier one comes too late
};

class ShowLandingButton final : public ListenerHandlerSingleton<ShowLandingButton>, public IAutoOpenScreen {
public:
    bool IsAnyAnnouncement();  // once for each version of the game
    void ShowAnnouncement();

    bool AutoOpen() override {
        ShowAnnouncement();
        return true;
    }

    DESCRIBE(ShowLandingButton)
};

}  // namespace game
