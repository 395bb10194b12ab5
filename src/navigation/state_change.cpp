// The part of StateManager that changes from one screen to the next, step by step.

#include <algorithm>

#include "content/loader/data_loader.h"
#include "engine/base/log.h"
#include "engine/core/clock.h"
#include "engine/core/event.h"
#include "engine/ui/gesture.h"
#include "engine/ui/popup.h"
#include "navigation/screen_transition.h"
#include "navigation/state_components.h"
#include "navigation/state_manager.h"
#include "navigation/state_root_component.h"
#include "online/server_connector.h"

namespace game {

using engine::Routine;
using engine::Until;

void StateManager::ChangeState(State::Type state, State::Type majorOverride) {
    Begin(state, majorOverride, state == State::Previous());
}
void StateManager::ReplaceState(State::Type state) {
    Begin(state, {}, true);
}

void StateManager::Begin(State::Type state, State::Type majorOverride, bool for_good) {
    if (IsNull() || is_changing_state_ || (majorOverride && !majorOverride.IsMajor())) return;
    if (state == CurrentState()) {
        // The inbox may cover this screen. The screen's own button in the navigation bar then closes the inbox.
        CurrentStateRequested.Raise();
        return;
    }
    const State::Type target = state == State::Previous() ? PreviousState() : state;
    if (!target.NeedsDefinition()) return;  // a tag like State::All
    StateManager* manager = Instance();
    manager->next_state_ = target;
    manager->Start(manager->Change(majorOverride, for_good));
}

Routine StateManager::Change(State::Type majorOverride, bool for_good) {
    next_major_state_ = majorOverride ? majorOverride : GetMajorState(next_state_);
    is_changing_state_ = true;
    is_changing_major_state_ = next_major_state_ != current_major_state_;

    // An independent state is shown over a major state that it isn't loaded with.
    const StateInfo* current = Find(current_state_);
    const StateInfo* next = Find(next_state_);
    const bool leaves_independent = current && current->IsIndependentOf(current_major_state_);
    const bool enters_independent =
        next && (next->IsIndependentOf(current_major_state_) || (next->IndependentUntilFirstOpen && !next->Loaded));
    const bool reloads = ShouldStateReload(next_state_);
    if (enters_independent && !majorOverride) is_changing_major_state_ = false;
    const bool covered = std::exchange(is_covered_, false) ||
                         (is_changing_major_state_ && current_major_state_ != State::Invalid()) || reloads ||
                         enters_independent || leaves_independent;

    if (covered) co_await CoverScreen();
    ExitOldState();

    if (leaves_independent) co_await UnloadIndependent(current_state_);
    if (is_changing_major_state_) co_await UnloadMajorState();
    co_await StopForUpdates(current_state_, &StateInfoCommon::CheckNewDataOnExit);

    if (is_changing_major_state_) current_major_state_ = next_major_state_;
    UpdateCameras();

    if (is_changing_major_state_) co_await LoadMajorState();
    if (enters_independent) co_await LoadIndependent(next_state_);
    if (reloads) co_await ReloadStateData(next_state_);
    ReleaseKeptAtlases();

    EnterNewState(for_good);
    const State::Type way_back = FindWayBack();
    if (covered && !way_back) {
        co_await StopForUpdates(current_state_, &StateInfoCommon::CheckNewDataOnEnter);
        co_await UncoverScreen();
    }
    TransitionType = ScreenTransitionType::Default;
    is_changing_state_ = false;
    if (!way_back) co_return;
    is_covered_ = covered;
    ReplaceState(way_back);
}

// If the current state has no screen, returns where to go: otherwise the player would be stuck on a blank screen.
// Returns an empty state if the current one has a screen, or if there is nowhere else to go.
State::Type StateManager::FindWayBack() const {
    const State::Type back = PreviousState(), home = StateUtilities::GetDefaultStateWhenPreviousDisallowed();
    if (current_state_ == home || HasScreen(current_state_) || !GetRoot(home)) return {};
    engine::Log(engine::LogLevel::Error, "State",
                std::string(current_state_.Name()) +
                    " can't be shown: its scene has no content for it, and no system loads any");
    return HasScreen(back) ? back : home;
}

Curtain& StateManager::FindCurtain() const {
    if (TransitionType == ScreenTransitionType::Arena) return ArenaCurtain();
    return *ScreenTransition::Instance();
}
Routine StateManager::CoverScreen() {
    return FindCurtain().StartIntro();
}
Routine StateManager::UncoverScreen() {
    return FindCurtain().StartOutro();
}

// ---- Unloading and loading ----

namespace {

bool IsUnlocked(const StateInfo& info) {
    return FeatureController::IsFeatureUnlocked(info.RequiredFeatureForLoad);
}

}  // namespace

Routine StateManager::UnloadIndependent(State::Type state) {
    co_await UnloadStateData(state);
    StateInfo::States needed = Find(state)->DependentOnStatesWhenIndependent;
    std::ranges::reverse(needed);
    for (State::Type other : needed)
        if (IsStateIndependant(other)) co_await UnloadStateData(other);
}

Routine StateManager::LoadIndependent(State::Type state) {
    for (State::Type other : Find(state)->DependentOnStatesWhenIndependent)
        if (IsStateIndependant(other)) co_await LoadStateData(other);
    co_await LoadStateData(state);
}

Routine StateManager::UnloadMajorState() {
    // Unload in parallel the states that the new major state doesn't share.
    for (const auto& [state, info] : StateInfoCache)
        if (info.HasParent(current_major_state_) && !info.HasParent(next_major_state_) && IsUnlocked(info))
            Start(UnloadStateData(state));
    co_await Until(
        [this] { return std::ranges::none_of(StateInfoCache, [](auto& entry) { return entry.second.Unloading; }); });
    co_await UnloadStateData(current_major_state_);
    co_await OnMajorStateTransitionUnloadListeners(current_major_state_);
    engine::Gestures::Reset();
}

Routine StateManager::LoadMajorState() {
    co_await LoadStateData(current_major_state_);
    co_await OnMajorStateTransitionLoadListeners(current_major_state_);
    // Blocking states load first, one by one, because others wait for them. The rest load in parallel.
    for (bool blocking : {true, false})
        for (const auto& [state, info] : StateInfoCache) {
            if (info.BlockingLoad != blocking || !info.HasParent(current_major_state_)) continue;
            if (info.IndependentUntilFirstOpen || !IsUnlocked(info)) continue;
            if (blocking)
                co_await LoadStateData(state);
            else
                Start(LoadStateData(state));
        }
    co_await Until(
        [this] { return std::ranges::none_of(StateInfoCache, [](auto& entry) { return entry.second.Loading; }); });
}

bool StateManager::ShouldStateReload(State::Type state) {
    const StateInfo* info = Find(state);
    IBaseStateReloadHandler** handler = StateReloadListeners.Find(state);
    if (!info || !info->Loaded || !handler) return false;
    try {
        return (*handler)->ShouldReload();
    } catch (...) {
        engine::event::LogFailure();
        return false;
    }
}

// If there is new content or a new version of the game, tells the player. In that case this never finishes, and neither
// does the change of screens: the game closes when the player answers.
Routine StateManager::StopForUpdates(State::Type state, bool StateInfoCommon::* check) {
    const StateInfo* info = Find(state);
    const DataLoader* loader = DataLoader::IsNull() ? nullptr : DataLoader::Instance();
    if (!info || !(info->*check) || !loader) co_return;
    if (loader->PendingDataChanges)
        ServerConnector::NewDataAvailable();
    else if (loader->PendingNewVersion)
        ServerConnector::ShowAppVersionPopup(loader->CachedVersionEntry);
    else
        co_return;
    co_await engine::Async<void>();
}

// ---- Leaving and entering ----

namespace {

// Calls all listeners of a state. If one of them throws, the others are called even so.
template <class Listeners, class Call>
void Tell(const Listeners& lists, State::Type state, Call call) {
    const auto* list = lists.Find(state);
    if (!list) return;
    const auto listeners = *list;  // a copy: the calls may add and remove listeners
    for (auto* listener : listeners) {
        try {
            call(*listener);
        } catch (...) {
            engine::event::LogFailure();
        }
    }
}

// Closes the popups of all screens. The player can leave through the bars while a popup asks something, and by the time
// they come back, the question may be out of date.
void ClosePopups(const StateManager& manager) {
    for (const auto& [state, root] : manager.StateRootComponents)
        if (root)
            for (engine::Popup* popup : root->GetObject()->GetAllInChildren<engine::Popup>())
                popup->GetObject()->SetActive(false);
}

void SwitchTo(engine::Ref<engine::Camera>& current, engine::Ref<engine::Camera> other) {
    if (!other || other == current) return;
    if (current) current->SetEnabled(false);
    current = other;
    current->SetEnabled(true);
}

}  // namespace

void StateManager::ExitOldState() {
    if (current_state_ == next_state_) return;
    ClosePopups(*this);
    const auto exit = [this](IHandlerBaseStates& listener) { listener.Exit(next_state_); };
    Tell(Listeners, State::All(), exit);
    Tell(Listeners, current_state_, exit);
    Tell(DynamicListeners, current_state_, [](DynamicListenerBase& listener) { listener.OnExitState(); });
    if (StateRootComponent* root = GetRoot(current_state_)) root->ShowContent(false);
}

// Remembers the place that the player is leaving, so that "back" leads there. Doesn't remember it if they are going
// back, or leave it for good: otherwise "back" would lead to and fro between two screens.
void StateManager::Remember(bool for_good) {
    std::vector<Place>& places = previous_states_;
    const Place left{current_state_, page_};
    const auto is_next = [&] { return !places.empty() && places.back().state == next_state_; };
    const bool passed_through = for_good && left.state.IsMajor();  // such as the map, on the way to a battle
    const bool goes_back = is_next() && !passed_through && (for_good || left.state.IsDisallowedAsPrevious());
    page_ = goes_back ? places.back().page : -1;

    if (!passed_through) std::erase(places, left);
    if (!for_good && !goes_back) places.push_back(left);
    while (is_next()) places.pop_back();
    if (places.size() > 50) places.erase(places.begin());
}

void StateManager::EnterNewState(bool for_good) {
    const State::Type previous = current_state_;
    Remember(for_good);
    current_state_ = next_state_;

    const StateInfo* info = Find(current_state_);
    if (info && info->DisableSceneCamera && CurrentSceneCamera) CurrentSceneCamera->SetEnabled(false);
    StateRootComponent* root = GetRoot(current_state_);
    if (root) root->ShowContent(true);
    if (const auto* content = root && root->ContentObject ? root->ContentObject->Get<StateCameras>() : nullptr) {
        SwitchTo(CurrentUICamera, content->UICameraOverride);
        SwitchTo(CurrentSceneCamera, content->SceneCameraOverride);
    }

    const auto enter = [previous](IHandlerBaseStates& listener) { listener.Enter(previous); };
    Tell(Listeners, State::All(), enter);
    Tell(Listeners, current_state_, enter);
    Tell(DynamicListeners, current_state_, [](DynamicListenerBase& listener) { listener.OnEnterState(); });
}

void StateManager::UpdateCameras() {
    for (const auto& camera : AllUICameras()) camera->SetEnabled(false);
    for (const auto& camera : AllSceneCameras()) camera->SetEnabled(false);

    const StateRootComponent* next = GetRoot(next_state_);
    const StateRootComponent* major = GetRoot(current_major_state_);
    if (next && next->SceneCamera) CurrentSceneCamera = next->SceneCamera;
    if (next && next->UICamera)
        CurrentUICamera = next->UICamera;
    else if (major && major->UICamera)
        CurrentUICamera = major->UICamera;
    engine::Clock::SetTargetFrameRate(next ? next->FPS : major ? major->FPS : 30);

    for (engine::Camera* camera : {CurrentUICamera.Get(), CurrentSceneCamera.Get()}) {
        if (!camera) continue;
        camera->GetObject()->SetActive(true);
        camera->SetEnabled(true);
    }
}

}  // namespace game
