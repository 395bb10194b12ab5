/*
 * Offers the next battle as a button that only works once the necessary data is there. Initialise
 * leaves the buttons disabled and sets a flag, and the first entry into the landing view then
 * starts LoadQuickBattleButton, which waits for the chapters, the map and the loot data before it
 * enables them. Leaving the landing view during the wait stops the task and sets the flag again,
 * so the next entry starts it anew. Later entries and changes of the user's data only refresh
 * texts and picture.
 */
#include "battle/select/quick_play_panel.h"

#include <algorithm>
#include <utility>

#include "battle/select/battle_select_view.h"
#include "battle/select/company.h"
#include "content/localisation/localise.h"
#include "content/tables/battles_data_table.h"
#include "content/tables/chapters_data_table.h"
#include "data/layer/data_layer.h"
#include "frame/landing/landing_view.h"
#include "loot/loot_tables.h"
#include "map/map_manager.h"

namespace game {

REGISTER(QuickPlayPanel)

void QuickPlayPanel::Initialise() {
    if (IsInitialised) return;
    DataLayer::Instance()->RegisterDataTypeObserver<UserData>(this);
    UpdateTeamText();
    UpdateGenderedBG();
    SetLoadingState(true);
    for (const engine::Ref<engine::Button>& button : PanelButtons)
        if (button) button->Clicked.Add(this, &QuickPlayPanel::Play);
    SetInteractable(false);
    RegisterEnterExitListeners();
    RestartQuickBattleTask = true;  // the news screen is still closed; it starts the task when it opens
    IsInitialised = true;
}

void QuickPlayPanel::SetInteractable(bool interactable) {
    for (const engine::Ref<engine::Button>& button : PanelButtons)
        if (button) button->SetInteractable(interactable);
    if (PanelAnimator) PanelAnimator->Trigger(interactable ? "Interactive" : "NonInteractive");
}

void QuickPlayPanel::OnEnterLanding() {
    // The exchange clears the flag while reading it, so one request starts one task. While a task
    // is still waiting, neither branch runs; the task writes the cost itself when it ends.
    if (std::exchange(RestartQuickBattleTask, false)) {
        QuickBattleTask = LandingView::Instance()->StartFor(this, LoadQuickBattleButton());
    } else if (!QuickBattleTask) {
        UpdateCostText();
        UpdateTeamText();
    }
}

void QuickPlayPanel::OnExitLanding() {
    if (!QuickBattleTask) return;
    QuickBattleTask.Stop();
    RestartQuickBattleTask = true;
}

engine::Routine QuickPlayPanel::LoadQuickBattleButton() {
    if (CostPanel) CostPanel->SetActive(false);
    co_await engine::Until([] {
        return ChaptersDataTable::Instance()->IsLoaded && !MapManager::IsNull() &&
               MapManager::Instance()->HasPersistentData;
    });
    const ChapterData* chapter =
        ChaptersDataTable::Instance()->GetValue(DataLayer::Instance()->UserGameData->CurrentChapterIndex);
    // Without a chapter, the buttons stay disabled, the loading state stays on and the cost stays
    // hidden.
    if (!chapter) co_return;
    co_await FriendlingRollTables::Instance()->WaitOnPrioritiseDataPage(chapter->DataPageName);
    SetInteractable(true);
    SetLoadingState(false);
    if (CostPanel) CostPanel->SetActive(true);
    UpdateCostText();
}

void QuickPlayPanel::Play() {
    LandingView::Instance()->HidePopup();
    BattleSelectView::Instance()->QuickBattleSelect(-1);
}

// ---- Texts and picture ----

int QuickPlayPanel::GetQuickBattleCost() const {
    // A battle without an entry in the table counts as costing 0.
    const auto battle = BattlesDataTable::Instance()->GetEntry(BattleSelectView::NextBattlePID());
    return battle ? battle->SPCost : 0;
}

void QuickPlayPanel::UpdateCostText() {
    if (CostText) CostText->SetContent(engine::ToText(GetQuickBattleCost()));
}

// Names the team that will fight. If the current one is incomplete, that can be another team.
void QuickPlayPanel::UpdateTeamText() {
    if (TeamText)
        TeamText->SetContent(
            Localise("LOC_TEAM_" + engine::ToText(FindFightingTeam(*DataLayer::Instance()->UserGameData))));
}

void QuickPlayPanel::UpdateGenderedBG() {
    if (!Mesh || GenderedMaterials.empty()) return;
    const int gender = int(*DataLayer::Instance()->UserGameData->gender);
    // The clamp keeps the index inside the list: with two materials, a gender of 5 takes index 1,
    // and -1 takes index 0. The check for an empty list above is needed, because the upper limit
    // would be -1 otherwise.
    Mesh->SetSprite(GenderedMaterials[size_t(std::clamp(gender, 0, int(GenderedMaterials.size()) - 1))]);
}

void QuickPlayPanel::HandlePropertyChange(const PropertyChangedEventArgs<UserData>& e) {
    if (e.Property == "active_team") UpdateTeamText();
    if (e.Property == "ccb" || e.Property == "CurrentBattleTier") UpdateCostText();
    if (e.Property == "gender") UpdateGenderedBG();
}

}  // namespace game
