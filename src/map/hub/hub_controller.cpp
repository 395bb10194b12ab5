/*
 * Loads the town's scene for the player's part of the story and passes taps on to its buildings.
 * Loading fills HubBuildings and initialises them; entering the state refreshes them, enables the
 * camera and starts listening for taps; leaving stops both but keeps the scene loaded. Methods
 * that load or unload are coroutines, so the shared record of what is loaded is updated in a
 * deliberate order around each wait. Replies about collected generators also arrive here, change
 * the player's data and are then announced through an event.
 */
#include "map/hub/hub_controller.h"

#include <algorithm>

#include "content/config/client_config.h"
#include "content/global.h"
#include "content/loader/data_loader.h"
#include "content/tables/subchapters_data_table.h"
#include "content/types/states.h"
#include "core/input_gate.h"
#include "data/layer/data_layer.h"
#include "data/layer/reward_receiver.h"
#include "data/records/player_generator_data.h"
#include "data/records/user_data.h"
#include "data/rules/lookup.h"
#include "engine/base/log.h"
#include "engine/core/scene.h"
#include "map/hub/hub_building.h"
#include "map/hub/hub_camera.h"
#include "map/map_tap_area.h"
#include "navigation/state_manager.h"
#include "notify/message_system.h"
#include "online/server_wait.h"
#include "rewards/hud/reward_list_confirmation.h"
#include "tutorial/dialogue/dialogue_system.h"
#include "ui/zx_audio_manager.h"

namespace game {

using engine::Routine;

SYSTEM(HubController)
SYSTEM(HubView)

void HubController::HandlePropertyChange(const PropertyChangedEventArgs<UserData>& e) {
    // Addresses are compared, so a change in any other UserData object is ignored. The flag is
    // kept until the next OnEnterState, which clears it.
    if (&e.Data == UtilityMethods::User().get() && e.Property == "CurrentSubchapterIndex") PlayDialogueOnLoad = true;
}

// ---- The scene ----

namespace {

// Returns the part of the story that the player is in; -1 before their record is loaded. An old record can name a part
// that no longer exists. Then the part follows from the battles that the player has won.
int CurrentSubchapter() {
    const auto user = UtilityMethods::User();
    if (!user) return -1;
    const int part = user->CurrentSubchapterIndex;
    if (SubchaptersDataTable::Instance()->GetValue(part)) return part;
    return SubchaptersDataTable::GetLatestSubchapterPID(BattleTier::Normal);
}

// The first usable entry wins if several are available at once. The result points into the
// config's own list, so it shouldn't be kept across a wait.
const ClientConfig::HubOverrideData* PresentOverride() {
    const auto& overrides = Global::CConfig->HubOverrides;
    const auto found = std::ranges::find_if(overrides, [](const ClientConfig::HubOverrideData& hub) {
        return !hub.HubOverrideAssetBundle.empty() && !hub.HubOverrideScene.empty() && hub.Available();
    });
    return found == overrides.end() ? nullptr : &*found;
}

}  // namespace

Routine HubController::LoadStateData() {
    if (CurrentSubchapter() >= 0) co_await InitialiseHubScene(CurrentSubchapter());
}

Routine HubController::UnloadStateData() {
    // Without this reset, InitialiseHubScene would take the same part for loaded on the next visit
    // and return without a town.
    LoadedSubchapterID = -1;
    co_await UnloadCurrentScene();
}

bool HubController::ShouldReload() {
    // Only the part of the story counts: with 3 loaded and 4 current this is true, but a temporary
    // town that starts or ends in the meantime causes no reload.
    return LoadedSubchapterID != -1 && LoadedSubchapterID != CurrentSubchapter();
}

Routine HubController::Reload() {
    if (CurrentSubchapter() < 0) co_return;
    // Two parts can share a scene name, and LoadScene skips a name that is already loaded.
    // Unloading first makes sure that the scene is built afresh.
    co_await UnloadCurrentScene();
    co_await InitialiseHubScene(CurrentSubchapter());
}

Routine HubController::InitialiseHubScene(int currentSubchapterPID) {
    if (currentSubchapterPID == LoadedSubchapterID) co_return;
    bool is_override = false;
    if (const auto* other = PresentOverride()) {
        // Copies, so that nothing after the wait depends on the pointer into the config.
        const std::string bundle = other->HubOverrideAssetBundle, scene = other->HubOverrideScene;
        co_await LoadScene(bundle, scene);
        // LoadScene doesn't pass on a failure. The name it leaves behind, empty in that case, is
        // what decides whether the usual scene is needed.
        is_override = LoadedSceneName == scene;
    }
    const SubchapterData* part = SubchaptersDataTable::Instance()->GetValue(currentSubchapterPID);
    if (!is_override && part) co_await LoadScene(part->HubBundleName, part->HubSceneName);
    if (!scene_) co_return;

    // Set only once there is a scene, so a call that gave up above can be repeated for the same
    // part.
    LoadedSubchapterID = currentSubchapterPID;
    HubBuildings.clear();
    for (const engine::Object* root : scene_->Roots())
        if (const auto* container = root->Get<HubBuildingContainer>()) {
            HubBuildings = container->HubBuildings;
            break;
        }
    // The loop runs over a copy, so HubBuildings may change during Initialise without breaking the
    // iteration.
    for (const auto& building : std::vector(HubBuildings))
        if (building) building->Initialise();
}

// If the scene can't be loaded, only logs that. The caller then loads the usual scene if this was a temporary one.
Routine HubController::LoadScene(std::string assetBundle, std::string sceneName) {
    if (LoadedSceneName == sceneName) co_return;
    co_await UnloadCurrentScene();
    try {
        scene_ = co_await DataLoader::LoadSceneAsync(sceneName, assetBundle, AssetBundleLoadType::Cached);
    } catch (const std::exception& error) {
        engine::LogError("The town '" + sceneName + "' can't be shown: " + error.what());
    }
    LoadedSceneName = scene_ ? sceneName : "";
}

Routine HubController::UnloadCurrentScene() {
    if (LoadedSceneName.empty()) co_return;
    HubBuildings.clear();
    // The name is cleared before the first wait, so a second call during the unloading returns at
    // once instead of unloading twice.
    const std::string name = std::exchange(LoadedSceneName, "");
    if (scene_) co_await engine::Scene::Unload(scene_);
    co_await engine::Scene::FreeUnusedAssets();
    DataLoader::ReturnAsset(name, true, true, false);
}

void HubController::SetCurrentSceneActive(bool active) {
    engine::Scene* scene = active ? scene_.Get() : engine::Scene::Find("Landing");
    // Without a loaded town nothing is switched, not even back to Landing.
    if (scene_ && scene) engine::Scene::SetActive(scene);
}

// ---- Entering and leaving the town ----

void HubController::OnEnterState(State::Hub, State::Type) {
    SetCurrentSceneActive(true);
    for (const auto& building : std::vector(HubBuildings))
        if (building) building->Refresh();
    if (HubCamera) HubCamera->EnableCamera();
    const SubchapterData* part = SubchaptersDataTable::Instance()->GetValue(CurrentSubchapter());
    // The exchange comes first in the condition so that the flag is cleared even if the part isn't
    // found. The conversation runs on its own; entering the town doesn't wait for it.
    if (std::exchange(PlayDialogueOnLoad, false) && part)
        Start(DialogueSystem::Instance()->StartDialogueCoroutine(part->HubUnlockDialogue));
    // A gesture that still exists is kept; a second one would report each tap twice.
    if (TapGesture) return;
    TapGesture = std::make_unique<engine::TapGesture>();
    TapGesture->time_limit = 0.8f;
    TapGesture->Changed.Add(this, &HubController::OnTap);
    engine::Gestures::Add(*TapGesture);
}

void HubController::OnExitState(State::Hub, State::Type) {
    if (HubCamera) HubCamera->DisableCamera();
    SetCurrentSceneActive(false);
    TapGesture = nullptr;
}

// ---- Buildings ----

HubBuilding* HubController::Find(BuildingType type) const {
    const auto found =
        std::ranges::find_if(HubBuildings, [type](const auto& building) { return building && building->Type == type; });
    return found == HubBuildings.end() ? nullptr : found->Get();
}

// Reacts when a finger touches a building, and again once that is recognised as a tap.
void HubController::OnTap(const engine::Gesture& gesture) {
    const bool is_press = gesture.State() == engine::GestureState::Possible;
    if (!StateManager::IsState<State::Hub>() || !(is_press || gesture.State() == engine::GestureState::Ended)) return;
    const engine::Object* touched = MapTapArea::At(gesture.Focus());
    if (!touched) return;
    // The touched object must bear the name of a BuildingType value: "Hatchery" gives
    // BuildingType::Hatchery. The same name is the key by which input can be limited to certain
    // objects.
    const BuildingType type = engine::ParseEnum(touched->Name(), BuildingType::Invalid);
    if (type == BuildingType::Invalid || !EventSystemSingleton::PermitInput(touched->Name())) return;
    HubBuilding* building = Find(type);
    if (!building) return;
    if (is_press)
        building->ProcessBuildingPress();
    else
        building->ProcessBuildingTap();
}

void HubController::OnTapBuilding(BuildingType type) {
    if (HubBuilding* building = Find(type)) building->ProcessBuildingTap();
}

Routine HubController::FocusCameraOnBuilding(BuildingType type, float speed) {
    const HubBuilding* building = Find(type);
    // If the town lacks the building or there is no camera, this ends at once, so a waiting
    // conversation goes on.
    if (building && HubCamera) co_await HubCamera->FocusOnPoint(building->GetCameraFocusPoint(), speed);
}

namespace {

State::Type ScreenOf(BuildingType type) {
    switch (type) {
        case BuildingType::Shop:
            return State::Shop();
        case BuildingType::Collection:
            return State::MonsterCollection();
        case BuildingType::Hatchery:
            return State::Incubation();
        case BuildingType::Faction:
            return State::Conversion();
        case BuildingType::RuneCrafting:
            return State::Crafting();
        case BuildingType::TeamDrafts:
            return State::TeamBuildingDrafts();
        case BuildingType::Upgrade:
            return State::Upgrade();
        default:
            // An empty type tells OnBuildingSelected to stay in the current state.
            return {};
    }
}

}  // namespace

void HubController::OnBuildingSelected(BuildingType type) {
    ZXAudioManager::PlayOneShot(SoundEvent::BtnAlt);
    // Raised before anything opens, and also for a type that has no screen, so listeners hear of
    // every selection.
    HubBuildingTappedEvent.Raise(type);
    if (type == BuildingType::Inbox) return MessageSystem::Instance()->Show();
    if (type == BuildingType::Stash) return MessageSystem::Instance()->ShowStash();
    const State::Type screen = ScreenOf(type);
    if (screen) StateManager::ChangeState(screen);
}

// ---- Generators ----

Routine HubController::Handle(MGeneratorCollect::SMsg reply) {
    const auto& generators = DataLayer::Instance()->PlayerGenerators;
    const auto generator =
        std::ranges::find_if(generators, [&](const auto& entry) { return *entry.second->PID == reply.GenPID; });
    // The waiting display is hidden on this path too, or it would stay up. A reply for an unknown
    // generator is otherwise dropped, along with its rewards.
    if (generator == generators.end()) {
        ServerWait::Hide();
        co_return;
    }
    RewardReceiver::ApplyRewards(reply.Rewards);
    (*generator).second->EndTime = reply.NextGeneratorCollectionTime;
    ServerWait::Hide();
    // Comes after the rewards and the new EndTime are stored, so listeners already find both in
    // the player's data.
    HubGeneratorCollected.Raise({RewardReceiver::MergeRewardsByObjectID(reply.Rewards, -1), reply.GenPID});
    co_await engine::NextFrame();
}

}  // namespace game
