/*
 * Gives news panels their common behaviour: buttons that lead to the screen named in FunctionData,
 * and hooks for the opening and closing of the news. LandingView has to exist when a panel
 * registers for these events, but may be gone by the time the panel is destroyed.
 */
#include "frame/landing/landing_view_panel.h"

#include <algorithm>

#include "data/rules/feature_controller.h"
#include "engine/base/log.h"
#include "frame/landing/landing_view.h"
#include "navigation/state_manager.h"

namespace game {

REGISTER(LandingViewPanel)

void LandingViewPanel::Initialise() {
    if (IsInitialised) return;
    SetLoadingState(true);
    if (FunctionData.empty()) return;
    // An unknown name is only logged here; GoToScreen() looks the screen up again at each click.
    if (!State::Type::Find(FunctionData))
        engine::LogWarning("The panel '" + PanelID + "' leads to '" + FunctionData + "', which isn't a screen");
    for (const engine::Ref<engine::Button>& button : PanelButtons)
        if (button) button->Clicked.Add(this, &LandingViewPanel::GoToScreen);
    RegisterEnterExitListeners();
    IsInitialised = true;
}

void LandingViewPanel::GoToScreen() {
    const State::Type screen = State::Type::Find(FunctionData);
    // Tested before the news is closed, so a click that leads to a locked place leaves the player
    // where they were.
    if (!FeatureController::IsPlaceOpen(screen)) return;
    LandingView::Instance()->HidePopup();
    StateManager::ChangeState(screen);
}

void LandingViewPanel::SetLoadingState(bool loading) {
    if (LoadingIndicator) LoadingIndicator->SetActive(loading);
}

void LandingViewPanel::RegisterEnterExitListeners() {
    LandingView& news = *LandingView::Instance();
    // The lambdas call virtual methods, so a derived panel's override runs without registering
    // anything itself.
    news.OnShowLanding.Add(this, [this] { OnEnterLanding(); });
    news.OnHideLanding.Add(this, [this] { OnExitLanding(); });
}

void LandingViewPanel::OnListenerDestroy() {
    if (LandingView::IsNull()) return;
    LandingView::Instance()->OnShowLanding.RemoveAll(this);
    LandingView::Instance()->OnHideLanding.RemoveAll(this);
}

bool LandingViewPanel::AreRequiredPanelsInactive() const {
    // Empty references are ignored, and an empty list gives true.
    return std::ranges::none_of(RequiredInactivePanels, [](const engine::Ref<LandingViewPanel>& panel) {
        return panel && panel->IsSelfValid();
    });
}

}  // namespace game
