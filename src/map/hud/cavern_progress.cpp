/*
 * Keeps the panels and arrows around the map in step with the navigation state, the dialogues and
 * the player's data. Entering the map starts ShowWhenReady, which waits for MapManager and then
 * fills and shows the parts; leaving the map hides them. In between, events from MapManager,
 * DialogueSystem and the user data refresh single parts. Arrows appear only through
 * UpdateChapterNavControlls, which decides afresh from the current state, so it may be called
 * whenever something relevant has changed.
 */
#include "map/hud/cavern_progress.h"

#include "content/localisation/localise.h"
#include "content/tables/nodes_data_table.h"
#include "core/optional_parts.h"
#include "data/layer/data_layer.h"
#include "data/rules/feature_controller.h"
#include "data/rules/lookup.h"
#include "engine/base/text.h"
#include "map/map_manager.h"
#include "navigation/busy.h"
#include "navigation/state_manager.h"
#include "start/sign_in_buttons.h"
#include "tutorial/dialogue/dialogue_system.h"

namespace game {

using engine::Routine;
using engine::Until;

SYSTEM(CavernProgress)

namespace {

// Shows or hides an arrow. Pending triggers are reset, so that only the latest call counts.
void ShowArrow(const engine::Ref<engine::Animator>& arrow, std::string name, bool shown) {
    if (!arrow) return;
    arrow->ResetTrigger("Reset");
    arrow->ResetTrigger(name + "Enter");
    arrow->ResetTrigger(name + "Exit");
    arrow->Trigger(name + (shown ? "Enter" : "Exit"));
}

}  // namespace

void CavernProgress::OnAwake() {
    MapManager& map = *MapManager::Instance();
    map.SubchapterChangedEvent.Add(this, [this](const MapTransitionEventArgs&) { ShowName(); });
    map.NodeReachedEvent.Add(this, [this](const NodeReachedArgs&) { HandleNodeReached(); });
    // Both dialogue listeners remove themselves when they are first called, so later conversations
    // leave IsDialogueOpen alone.
    DialogueSystem::Instance()->DialogueStartedEvent.Add(this, &CavernProgress::HandleDialogueStarted);
    DialogueSystem::Instance()->DialogueCompleteEvent.Add(this, &CavernProgress::HandleDialogueCompleted);
    Start(WaitForPlayer());
}

// The medals can't be read before the user data is there. Later changes arrive through
// HandlePropertyChange.
Routine CavernProgress::WaitForPlayer() {
    co_await Until([] { return DataLayer::UserDataInitialised; });
    ShowMedals();
}

// ---- Content ----

void CavernProgress::ShowMedals() {
    const auto user = UtilityMethods::User();
    if (MedalCount && user) MedalCount->SetContent(engine::ToText(user->medals()));
}

void CavernProgress::ShowName() {
    // The key is built from the PID: subchapter 7 looks up "A1_C7".
    if (Name) Name->SetContent(LocaliseOr("A1_C" + engine::ToText(MapManager::Instance()->CurrentSubchapterPID())));
}

void CavernProgress::ShowDifficulty() {
    const BattleTier tier = UtilityMethods::User()->CurrentBattleTier();
    // Each label is set on every call, so a change from hard to extreme hides one and shows the
    // other. At the normal difficulty both are hidden.
    SetShown(DiffucultyHard, tier == BattleTier::Hard);
    SetShown(DiffucultyExtreme, tier == BattleTier::Extreme);
}

void CavernProgress::HandlePropertyChange(const PropertyChangedEventArgs<UserData>& e) {
    if (e.Property == "medals") ShowMedals();
}

// ---- Visibility ----

void CavernProgress::SetInterfaceVisible(bool visible) {
    // Hiding works in every state, showing only on the map. A late request to show can't bring the
    // panels up over another screen.
    if (visible && !StateManager::IsState<State::Map>()) return;
    SetShown(MapProgressPanel, visible && !IsDialogueOpen);
    SetShown(NodeNavigationContainer, visible);
    if (visible) UpdateChapterNavControlls();  // arrows forget their triggers while they are hidden
}

void CavernProgress::OnEnterState(State::Map, State::Type) {
    Start(ShowWhenReady());
}

Routine CavernProgress::ShowWhenReady() {
    co_await Until([] { return MapManager::Instance()->Initialised; });
    // The player may have left the map during the wait, and OnExitState has then already hidden
    // the panels.
    if (!StateManager::IsState<State::Map>()) co_return;
    SetShown(MapProgressPanel, !IsDialogueOpen);
    ShowName();
    ShowDifficulty();
    SetShown(NodeNavigationContainer, true);
    UpdateChapterNavControlls();
}

void CavernProgress::OnExitState(State::Map, State::Type nextState) {
    SetShown(NodeNavigationContainer, false);
    SetShown(MapProgressPanel, false);
    for (const auto& arrow : {PreviousChapter, NextChapter})
        if (arrow) arrow->Trigger("Reset");
}

// Only the first conversation after a start hides the panels.
void CavernProgress::HandleDialogueStarted(const DialogueCompleteArgs& args) {
    IsDialogueOpen = true;
    DialogueSystem::Instance()->DialogueStartedEvent.RemoveAll(this);
    SetShown(MapProgressPanel, false);
    SetShown(NodeNavigationContainer, false);
}

void CavernProgress::HandleDialogueCompleted(const DialogueCompleteArgs& args) {
    // The flag has to be cleared before ShowWhenReady starts, because that reads it to decide
    // whether the progress panel appears. Away from the map nothing is shown here; OnEnterState
    // does it at the next visit.
    IsDialogueOpen = false;
    DialogueSystem::Instance()->DialogueCompleteEvent.RemoveAll(this);
    if (!StateManager::IsState<State::Map>()) return;
    ShowMedals();
    Start(ShowWhenReady());
}

// ---- Navigation ----

void CavernProgress::HandleNodeReached() {
    const int latest = NodesDataTable::GetLatestNodePID(BattleTier::TierCount);
    // The button has nowhere to lead when the player already stands on the latest node.
    SetShown(NodeNavigationButton, MapManager::Instance()->CurrentNodeIndex != latest);
    UpdateChapterNavControlls();
}

void CavernProgress::ClearArrows() {
    for (const auto& [arrow, name] : {std::pair(PreviousChapter, "PreviousChapter"), {NextChapter, "NextChapter"}}) {
        if (!arrow) continue;
        // A pending Enter or Exit is dropped before the reset; otherwise it could still move the
        // arrow afterwards.
        for (const char* end : {"Enter", "Exit"}) arrow->ResetTrigger(std::string(name) + end);
        arrow->Trigger("Reset");
    }
}

// There are three outcomes. During a dialogue, a tutorial or a change of state, the arrows are
// cleared and nothing more happens until the next call. If a dialogue may be about to start, they
// are cleared too, but a routine calls this method again once that is settled. Otherwise each
// arrow enters or exits by the player's position.
void CavernProgress::UpdateChapterNavControlls() {
    const DialogueSystem& dialogues = *DialogueSystem::Instance();
    const bool is_free = !dialogues.IsRunning() && !IsTutorialRunning() &&
                         StateManager::NextMajorState() == State::Map() && StateManager::IsState<State::Map>();
    if (!is_free || dialogues.PendingPossibleDialogue) ClearArrows();
    if (!is_free) return;
    if (dialogues.PendingPossibleDialogue) {
        // The handle keeps repeated calls from starting a second wait beside the first.
        if (!waits_for_dialogue_) waits_for_dialogue_ = Start(WaitForDialogue());
        return;
    }
    const MapManager& map = *MapManager::Instance();
    // On the last node of a chapter with several nodes, with the next chapter unlocked,
    // "NextChapterEnter" and "PreviousChapterExit" are triggered. The way back also needs the
    // current node to be completed.
    ShowArrow(PreviousChapter, "PreviousChapter",
              map.IsFirstNodeInCurrentChapter() && !map.IsFirstChapter() && map.IsCurrentNodeCompleted());
    ShowArrow(NextChapter, "NextChapter", map.IsLastNodeInCurrentChapter() && map.IsNextChapterUnlocked());
}

Routine CavernProgress::WaitForDialogue() {
    co_await Until([] { return !DialogueSystem::Instance()->PendingPossibleDialogue; });
    // The handle is emptied before the update, so that the update can start a new wait if another
    // dialogue is pending by then.
    waits_for_dialogue_ = {};
    UpdateChapterNavControlls();
}

void CavernProgress::GoToCurrentNode() {
    MapManager::Instance()->TravelToUnlockedNode();
}
void CavernProgress::GoToNextChapter() {
    MapManager::Instance()->GoToNextChapter();
}
void CavernProgress::GoToPreviousChapter() {
    MapManager::Instance()->GoToPreviousChapter();
}
void CavernProgress::GoToGacha() {
    if (FeatureController::IsPlaceOpen(State::Gacha())) StateManager::ChangeState<State::Gacha>();
}
void CavernProgress::ShowSignInMenu() {
    if (!SignInMenu) return;
    // The menu's object is activated before Show is called on it. The reference is optional, so
    // without a menu the call does nothing.
    SignInMenu->GetObject()->SetActive(true);
    SignInMenu->Show();
}

}  // namespace game
