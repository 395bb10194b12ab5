/*
 * Picks an announcement, opens the screen for it and loads its template there. CheckForPopup()
 * stores a PID in PendingPopup, ShowPopup() changes the state, and OnEnterState() takes the PID
 * and starts LoadPopup(), which may finish much later. OnExitState() runs the closing actions and
 * removes the copy. A loaded template goes back to DataLoader on exit if it was shown, or in
 * LoadPopup() if it came too late.
 */
#include "frame/full_screen_popup_system.h"

#include "content/catalogue/content_layer.h"
#include "content/catalogue/events.h"
#include "content/loader/data_loader.h"
#include "content/util/object_extensions.h"
#include "data/rules/feature_controller.h"
#include "navigation/busy.h"
#include "navigation/state_manager.h"
#include "navigation/state_root_component.h"

using engine::Object;
using engine::Routine;

namespace game {

SYSTEM(FullScreenPopupSystem)
REGISTER(FullScreenPopupBaseUI)

bool FullScreenPopupSystem::IsUnlocked() const {
    return FeatureController::IsFeatureUnlocked(Feature::FullScreenPopups);
}

// While the feature is locked, is_initialised_ stays false, so the next map or hub that loads
// tries again.
Routine FullScreenPopupSystem::PostLoadMajorStateData() {
    if (is_initialised_ || !IsUnlocked()) co_return;
    co_await engine::Until([] { return ContentLayer::Instance()->IsInitialised; });
    is_initialised_ = true;
}

// ---- Choosing an announcement ----

bool FullScreenPopupSystem::CheckForPopup() {
    if (IsDialogueOrTutorialRunning() || !IsUnlocked()) return false;
    // The first announcement in the order of the table whose condition holds wins.
    for (const auto& [pid, popup] : ContentLayer::GetTableContents<ContentFullScreenPopupData>()) {
        if (!popup->Conditional.CheckCondition()) continue;
        PendingPopup = pid;
        return true;
    }
    return false;
}

// Leaves PendingPopup set, since OnEnterState() still needs it and clears it there.
bool FullScreenPopupSystem::ShowPopup() {
    if (PendingPopup == 0) return false;
    StateManager::ChangeState<State::FullScreenPopup>();
    return true;
}

// ---- The screen ----

Routine FullScreenPopupSystem::LoadStateData() {
    fullScreenBaseUI = ScreenContent<FullScreenPopupBaseUI>(State::FullScreenPopup());
    co_return;
}

Routine FullScreenPopupSystem::UnloadStateData() {
    fullScreenBaseUI = nullptr;  // owned by the root of the screen
    co_return;
}

void FullScreenPopupSystem::OnEnterState(State::FullScreenPopup, State::Type previousState) {
    ++visits_;
    if (fullScreenBaseUI) {
        fullScreenBaseUI->Show();
        fullScreenBaseUI->LoadingSpinner->SetActive(true);
    }
    const unsigned pid = std::exchange(PendingPopup, 0);
    ActivePopupData = pid ? ContentLayer::GetDataObject<ContentFullScreenPopupData>(pid) : nullptr;
    if (!ActivePopupData) return;
    if (!ActivePopupData->PopupPrefab.empty()) Start(LoadPopup(ActivePopupData->PopupPrefab));
    ActivePopupData->OnOpenActions.Execute();
}

Routine FullScreenPopupSystem::LoadPopup(std::string name) {
    // Entering may make visits_ 1, which is kept here. If the player leaves during loading, it
    // becomes 2, and 3 on a new visit, so a late template isn't put on the wrong screen.
    const int visit = visits_;
    const engine::Ref<Object> original =
        co_await DataLoader::LoadAsync<Object>(name, name, AssetBundleLoadType::Cached);
    if (!original) co_return;
    if (visit != visits_ || !fullScreenBaseUI) {
        DataLoader::ReturnAsset(name, true, true, false);
        co_return;
    }
    LoadedPopup = engine::Copy(original, fullScreenBaseUI->PopupContainer.Get());
    ExtensionMethods::LocaliseAllTexts(LoadedPopup.Get());
    fullScreenBaseUI->LoadingSpinner->SetActive(false);
}

void FullScreenPopupSystem::OnExitState(State::FullScreenPopup, State::Type nextState) {
    ++visits_;
    if (fullScreenBaseUI) fullScreenBaseUI->Hide();
    // Clears the field before the closing actions run; `shown` still gives the name for
    // ReturnAsset() below.
    const ContentFullScreenPopupData* shown = std::exchange(ActivePopupData, nullptr);
    if (shown) shown->OnCloseActions.Execute();
    // If the template is still loading, there is nothing to destroy, and LoadPopup() returns it
    // itself.
    if (!LoadedPopup) return;
    LoadedPopup->Destroy();
    LoadedPopup = nullptr;
    DataLoader::ReturnAsset(shown->PopupPrefab, true, true, false);
}

}  // namespace game
