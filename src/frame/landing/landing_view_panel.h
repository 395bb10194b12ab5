#pragma once
// One panel of the news. It stands in the template of the news, in an area's scroll view, or is a template of its own
// in a bundle that the configuration names. A new kind of panel:
//
//   class QuestPanel final : public LandingViewPanel {
//       void Initialise() override {
//           if (IsInitialised) return;
//           ...                                 its buttons and texts; the object may still be hidden
//           RegisterEnterExitListeners();
//           IsInitialised = true;
//       }
//       void OnEnterLanding() override { ... }  // each time the news are about to show
//       bool IsSelfValid() const override { return HasQuests(); }
//   };
//
// A button that leads to another screen calls LandingView::Instance()->HidePopup() first.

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
    int ScrollIndex = 0;  // its page

    virtual void Initialise();  // at every load, until IsInitialised is set; here: its buttons lead to a screen
    virtual void OnEnterLanding() {}
    virtual void OnExitLanding() {}
    virtual bool IsSelfValid() const { return true; }  // it has something to show
    virtual bool IsValidPanel() const { return IsSelfValid() && AreRequiredPanelsInactive(); }  // it gets a page
    virtual void OnIndexChange(int index) { CurrentIndex = index; }  // another page of its area shows

    DESCRIBE(LandingViewPanel, base(engine::Component),
             fields(PanelID, Priority, AvaliabiltyRange, LoadingIndicator, FunctionData, PanelButtons,
                    RequiredInactivePanels))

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
    std::vector<engine::Ref<LandingViewPanel>> RequiredInactivePanels;  // it only stands in for these
};

}  // namespace game
