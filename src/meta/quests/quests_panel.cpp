/*
 * Locks the panel's buttons until quests, achievements and pending rewards have arrived, then lets
 * them open the quest screen. Initialise sets this up once, and AwaitLists unlocks the buttons.
 */
#include "meta/quests/quests_panel.h"

#include "content/catalogue/achievements.h"
#include "content/catalogue/content_layer.h"
#include "content/types/states.h"
#include "data/layer/data_layer.h"
#include "data/records/pending_rewards_data.h"
#include "data/records/player_achievement_data.h"
#include "data/records/player_quest_data.h"
#include "data/rules/feature_controller.h"
#include "frame/landing/landing_view.h"
#include "navigation/state_manager.h"

namespace game {

REGISTER(QuestsPanel)

bool QuestsPanel::IsSelfValid() const {
    return FeatureController::IsFeatureUnlocked(Feature::Quests);
}

void QuestsPanel::Initialise() {
    // A second pass would add another click handler to each button.
    if (IsInitialised) return;
    SetLoadingState(true);
    for (const engine::Ref<engine::Button>& button : PanelButtons) {
        button->SetInteractable(false);
        button->Clicked.Add(this, [] {
            LandingView::Instance()->HidePopup();
            StateManager::ChangeState<State::Quest>();
        });
    }
    // LandingView runs this task. A task of the panel would end if the panel is hidden before the lists have arrived.
    LandingView::Instance()->Start(AwaitLists());
    RegisterEnterExitListeners();
    IsInitialised = true;
}

engine::Routine QuestsPanel::AwaitLists() {
    // LandingView's task can outlast the panel. The reference tells after the wait whether the
    // panel still exists, which a bare this could not.
    const engine::Ref<QuestsPanel> self = this;
    co_await engine::Until([] {
        // The data layer may not exist yet, so the condition is simply false until it does.
        const DataLayer* data = DataLayer::IsNull() ? nullptr : DataLayer::Instance();
        return data && data->DataLoadFinished<PlayerAchievementData>() && data->DataLoadFinished<PlayerQuestData>() &&
               data->DataLoadFinished<PendingRewardsData>() && ContentLayer::IsTableLoaded<ContentAchievementData>();
    });
    if (!self) co_return;
    for (const engine::Ref<engine::Button>& button : PanelButtons)
        if (button) button->SetInteractable(true);
    SetLoadingState(false);
}

}  // namespace game
