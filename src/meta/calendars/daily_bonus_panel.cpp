/*
 * Shows the daily wheel among the news of the landing view and leads to its screen. Initialise
 * connects the buttons once, while the timer for the text runs only between entering and leaving
 * the landing view.
 */
#include "meta/calendars/daily_bonus_panel.h"

#include "content/localisation/localise.h"
#include "content/types/states.h"
#include "content/util/time_text.h"
#include "data/layer/data_layer.h"
#include "data/records/user_currency_data.h"
#include "data/rules/feature_controller.h"
#include "frame/landing/landing_view.h"
#include "navigation/state_manager.h"

namespace game {

REGISTER(DailyBonusPanel)

bool DailyBonusPanel::IsSelfValid() const {
    return FeatureController::IsFeatureUnlocked(Feature::DailyBonus);
}

void DailyBonusPanel::Initialise() {
    // A second run would add each handler again.
    if (IsInitialised) return;
    SetLoadingState(false);
    for (const engine::Ref<engine::Button>& button : PanelButtons)
        button->Clicked.Add(this, [] {
            // Only a free turn opens the wheel from here; a turn that costs an ad doesn't,
            // although the market's entry accepts it.
            if (DataLayer::Instance()->UserCurrencyData->CanPlayDailyBonus() != DailyBonusCanPlayResult::True) return;
            LandingView::Instance()->HidePopup();
            StateManager::ChangeState<State::DailyLogin>();
        });
    RegisterEnterExitListeners();
    IsInitialised = true;
}

void DailyBonusPanel::OnEnterLanding() {
    ShowTime();
    // Entering twice without leaving would otherwise leave the older timer running without a
    // handle.
    TimerManager::ClearTimer(clock_);
    clock_ = TimerManager::AddTimer(1, 0, this, &DailyBonusPanel::ShowTime);
}

void DailyBonusPanel::ShowTime() {
    const double left = DataLayer::Instance()->UserCurrencyData->TimeUntilDailyBonusRefresh();
    TitleText->SetContent(left > 0 ? Localise("LOC_DAILY_BONUS_PANEL_COMEBACK", UtilityMethods::TimeLeft(left))
                                   : Localise("LOC_DAILY_BONUS_PANEL_TITLE"));
}

}  // namespace game
