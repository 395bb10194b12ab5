#pragma once
// A panel of the news. It is either part of the news template, in the scroll view of an area, or a separate template in
// a bundle that the configuration names. A new kind of panel:
//
//   class QuestPanel final : public LandingViewPanel {
//       void Initialise() override {
//           if (IsInitialised) return;
//           ...                                 set up buttons and texts; the object may still be hidden
//           RegisterEnterExitListeners();
//           IsInitialised = true;
//       }
//       void OnEnterLanding() override { ... }  // called each time before the news is shown
//       bool IsSelfValid() const override { return HasQuests(); }
//   };
//
// A button that leads to a screen must call LandingView::Instance()->HidePopup() first. Otherwise, the news stays open
// if the player is already on that screen.

#include <vector>

#include "content/config/landing_panel_group.h"
#include "core/base/listeners.h"
#include "engine/scene/reference.h"
#include "engine/ui/button.h"

namespace game {

class LandingViewPanel : public ListenerHandlerComponent<> {
public:
    std::string PanelID;
    int Priority = 0;  // lower ones come first
    game::AvaliabiltyRange AvaliabiltyRange;
    int ScrollIndex = 0;  // index of its page

    // Called at every load, so it must do nothing if IsInitialised is set. By default, makes the panel's buttons lead
    // to the screen FunctionData, if that is set.
    virtual void Initialise();
    virtual void OnEnterLanding() {}
    virtual void OnExitLanding() {}
    virtual bool IsSelfValid() const { return true; }  // returns whether it has something to show
    // Returns whether the panel may get a page.
    virtual bool IsValidPanel() const { return IsSelfValid() && AreRequiredPanelsInactive(); }
    virtual void OnIndexChange(int index) { CurrentIndex = index; }  // called when its area shows another page

    DESCRIBE(LandingViewPanel, base(engine::Component),
             fields(PanelID, Priority, AvaliabiltyRange, FunctionData, PanelButtons),
             optional(LoadingIndicator, RequiredInactivePanels))

protected:
    void OnListenerDestroy() override;
    void SetLoadingState(bool loading);
    void RegisterEnterExitListeners();
    bool AreRequiredPanelsInactive() const;
    bool IsVisiblePage() const { return ScrollIndex == CurrentIndex; }

    std::vector<engine::Ref<engine::Button>> PanelButtons;
    int CurrentIndex = 0;
    bool IsInitialised = false;

private:
    void GoToScreen();

    engine::Ref<engine::Object> LoadingIndicator;
    std::string FunctionData;                                           // the screen to which its buttons lead
    std::vector<engine::Ref<LandingViewPanel>> RequiredInactivePanels;  // hidden if one of these has something to show
};

}  // namespace game
