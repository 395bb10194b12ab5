/*
 * Carries out the steps of a node's event group, and the toggles that set such results directly. A
 * camera step takes the camera from the active path, moves it by a pan or by a cut behind a dark
 * screen, and gives control back itself or leaves that to a later event. What an event still has
 * to give back is noted in held_path_ and hides_bars_, which OnDisable() uses if the flight is
 * broken off.
 */
#include "map/events/node_events.h"

#include "data/records/user_data.h"
#include "data/rules/lookup.h"
#include "engine/core/clock.h"
#include "engine/ui/image.h"
#include "frame/nav_bar_view.h"
#include "map/camera/map_camera_controller.h"
#include "map/chapter_map.h"
#include "map/fx/map_section_reveal_controller.h"
#include "map/fx/water_material_animator.h"
#include "map/hud/cavern_progress.h"
#include "map/map_manager.h"
#include "map/node.h"
#include "map/path/path_controller.h"
#include "map/props/path_blockers.h"
#include "start/loading_screen.h"
#include "tutorial/dialogue/dialogue_system.h"

namespace game {

using engine::NextFrame;
using engine::Quaternion;
using engine::Routine;
using engine::Seconds;
using engine::Until;
using engine::Vec3;

REGISTER(NodeCameraEvent, NodeSignInCamEvent, NodeDialogueEvent, NodeAnimationEvent, NodePauseEvent, NodeMapRevealEvent,
         NodeWaterMaterialEvent, NodeInteractableBlocker, NodeSignInEvent, NodeAnimationToggle, NodeStageToggle,
         NodeWaterMaterialToggle)

namespace {

constexpr float kNodeSettles = 0.5f;  // seconds

void ShowMapBars(bool show) {
    if (NavBarView::IsNull() || CavernProgress::IsNull()) return;  // the game is shutting down or reloading
    NavBarView::Instance()->ShowTopBar(show);
    NavBarView::Instance()->ShowNavBar(show);
    CavernProgress::Instance()->SetInterfaceVisible(show);
}

void ShowNodes(bool show) {
    if (ChapterMap* chapter = MapManager::Instance()->LoadedChapter()) chapter->SetNodeUIVisibility(show);
}

PathController* ActivePath() {
    return MapCameraController::IsNull() ? nullptr : MapCameraController::Instance()->ActivePathController.Get();
}

// Mixes the four components and scales the result back to length 1. A quaternion and its negative
// are the same rotation, so `b` is negated if it points away from `a`. From (0, 0, 0, 1) to (0, 0,
// 0, -1), the result thus stays at (0, 0, 0, 1) instead of passing through zero.
Quaternion Between(Quaternion a, Quaternion b, float t) {
    const float sign = a.x * b.x + a.y * b.y + a.z * b.z + a.w * b.w < 0 ? -1.0f : 1.0f;  // for the shorter rotation
    const auto mix = [&](float from, float to) { return engine::Lerp(from, to * sign, t); };
    const Quaternion q{mix(a.x, b.x), mix(a.y, b.y), mix(a.z, b.z), mix(a.w, b.w)};
    // Can't be 0 for two unit quaternions: after the change of sign, the length is at least about
    // 0.71, reached halfway between two that are at right angles.
    const float length = std::sqrt(q.x * q.x + q.y * q.y + q.z * q.z + q.w * q.w);
    return {q.x / length, q.y / length, q.z / length, q.w / length};
}

}  // namespace

// ---- The camera ----

void NodeCameraEvent::EnablePathController(PathController* path, bool enabled) {
    if (path->CameraController) path->CameraController->SetEnabled(enabled);
    path->AllowUpdate = enabled;
}

Routine NodeCameraEvent::UnlockEvent() {
    const engine::Ref<PathController> path = ActivePath();
    // Ends before anything is hidden or held, so there is nothing to restore.
    if (!path || !path->CameraController || !path->CameraController->Camera) co_return;
    const engine::Ref<engine::Object> camera = path->CameraController->Camera->GetObject();
    // Both are noted before the first wait, so that OnDisable() can undo the changes whenever the
    // flight is broken off.
    held_path_ = path;
    hides_bars_ = true;
    EnablePathController(path, false);
    ShowMapBars(false);
    if (InitialWaitForNodeAnimResolve) co_await Seconds(kNodeSettles);
    if (!RestoreCameraControl) ShowNodes(false);

    // Read after the wait, right before the flight. A later event that names this one as its
    // PreviousCameraEvent flies back to these values.
    StartingPos = camera->Position();
    StartingRotation = camera->Rotation();
    const engine::Object* target = CameraTarget ? CameraTarget.Get() : GetObject();
    NodeCameraEvent* previous = PreviousCameraEvent;
    // With a previous event, CameraTarget is ignored. If A flies out with both flags false and B
    // names A, then B flies to the place where A started.
    const Vec3 place = previous ? previous->StartingPos : target->Position();
    const Quaternion view = previous ? previous->StartingRotation : target->Rotation();
    const bool is_way_back = previous;
    // From now on, this event has to restore the path and the bars.
    if (previous) {
        // Otherwise, disabling the previous event would release the path and show the bars in the
        // middle of this flight.
        previous->held_path_ = nullptr;
        previous->hides_bars_ = false;
    }
    co_await Go(CameraTransitionThereType, camera, view, place);
    co_await Seconds(PauseTime);
    // A way back is a single flight, even if ReturnToOriginalPos is set.
    if (ReturnToOriginalPos && !is_way_back)
        co_await Go(CameraTransitionBackType, camera, StartingRotation, StartingPos);
    if (RestoreCameraControl) {
        ShowNodes(true);
        if (path) EnablePathController(path, true);
        held_path_ = nullptr;
    }
    co_await NodeEvent::UnlockEvent();
    // hides_bars_ stays true here, so that a later event or OnDisable() brings the bars back.
    if (!ReturnToOriginalPos && !is_way_back) co_return;
    hides_bars_ = false;
    ShowMapBars(true);
}

void NodeCameraEvent::OnDisable() {
    // Also applies after UnlockEvent() has ended, if it left the way back to a later event that
    // hasn't taken over yet.
    if (held_path_) EnablePathController(held_path_, true);
    held_path_ = nullptr;
    if (std::exchange(hides_bars_, false)) ShowMapBars(true);
}

Routine NodeCameraEvent::Go(TransitionType type, engine::Ref<engine::Object> camera, Quaternion rotation,
                            Vec3 position) {
    return type == TransitionType::Pan ? LerpCamera(camera, rotation, position)
                                       : FadeCamera(camera, rotation, position);
}

Routine NodeCameraEvent::LerpCamera(engine::Ref<engine::Object> camera, Quaternion rotation, Vec3 position) {
    const Quaternion from_rotation = camera->Rotation();
    const Vec3 from = camera->Position();
    for (float time = 0; time < LerpTime && camera; co_await NextFrame()) {
        time += engine::Clock::Delta();
        // The clamp makes the flight end exactly at its goal. With 0.85 s and frames of 0.1 s, the
        // ninth frame is at 0.9 s, and the part is 1 instead of 1.06.
        const float part = engine::Clamp01(time / LerpTime);
        camera->SetRotation(Between(from_rotation, rotation, part));
        camera->SetPosition(engine::Lerp(from, position, part));
    }
}

Routine NodeCameraEvent::FadeCamera(engine::Ref<engine::Object> camera, Quaternion rotation, Vec3 position) {
    static constexpr engine::Color clear(0, 0, 0, 0), black(0, 0, 0, 1);
    const engine::Ref<engine::Image> blocker = CavernProgress::Instance()->FullScreenBlocker;
    struct Light {  // makes the screen bright again, even if the map is closed in the middle of the cut
        // The reference stays valid in the destructor, because `blocker` is declared before
        // `light` and so is destroyed after it.
        const engine::Ref<engine::Image>& blocker;
        ~Light() {
            if (blocker) blocker->SetColor(clear);
        }
    } const light{blocker};
    co_await Blend(FadeOutTime, clear, black);
    // The blend before this stops far from black, so the screen has to be covered fully before the
    // camera jumps.
    if (blocker) blocker->SetColor(black);
    if (camera) {
        camera->SetRotation(rotation);
        camera->SetPosition(position);
    }
    // With the default times, the alpha is still about 0.88 after this. The destructor of `light`
    // then sets it to 0.
    co_await Blend(FadeInTime, black, clear);
}

// The blend is timed for LerpTime but stops after `seconds`, which is usually less. So the screen only gets a little
// darker before the cut, is almost black for a moment, and then clears at once.
Routine NodeCameraEvent::Blend(float seconds, engine::Color from, engine::Color to) {
    const engine::Ref<engine::Image> blocker = CavernProgress::Instance()->FullScreenBlocker;
    for (float time = 0; time < seconds && blocker; co_await NextFrame()) {
        time += engine::Clock::Delta();
        // Divides by LerpTime, not by `seconds`: 0.1 s of 0.85 s gives a part of about 0.12.
        blocker->SetColor(engine::Lerp(from, to, time / LerpTime));
    }
}

Routine NodeSignInCamEvent::UnlockEvent() {
    // A loading screen that doesn't exist counts as gone. The flight only starts afterwards, so
    // its starting place is read then too.
    co_await Until(
        [] { return LoadingScreen::IsNull() || !LoadingScreen::Instance()->GetObject()->ActiveInHierarchy(); });
    co_await NodeCameraEvent::UnlockEvent();
}

// ---- Other steps ----

Routine NodeDialogueEvent::UnlockEvent() {
    // At other difficulties the conversation is left out, but the part below still runs.
    if (!DialogueID.empty() && UtilityMethods::User()->CurrentBattleTier() == BattleTier::Normal)
        co_await DialogueSystem::Instance()->StartDialogueCoroutine(DialogueID);
    // The chapter is looked up after the conversation, since it may have been closed in the
    // meantime.
    if (!RestoreCameraControl || !MapManager::Instance()->LoadedChapter()) co_return;
    ShowNodes(true);
    if (PathController* path = ActivePath()) NodeCameraEvent::EnablePathController(path, Enabled());
}

Routine NodeAnimationEvent::UnlockEvent() {
    if (TargetAnimator && !AnimStateToPlay.empty()) TargetAnimator->Play(AnimStateToPlay);
    // Waits even if there was nothing to play, so the timing of the group stays the same.
    co_await Seconds(WaitTime);
}

Routine NodePauseEvent::UnlockEvent() {
    co_await Seconds(PauseTime);
}

Routine NodeMapRevealEvent::UnlockEvent() {
    if (RevealController) {
        RevealController->RevealUsingAnimator();
        // The controller is tested again in each check, so the wait also ends if it disappears.
        co_await Until([this] { return !RevealController || !RevealController->IsBlending(); });
    }
    co_await NextFrame();
}

Routine NodeWaterMaterialEvent::UnlockEvent() {
    if (MaterialAnimator) co_await MaterialAnimator->Blend(1);
}

Routine NodeInteractableBlocker::UnlockEvent() {
    if (PathBlocker) PathBlocker->SetState(UnlockableState::Breaking);
    // Waits for a fixed time and doesn't ask whether the obstacle has finished breaking.
    co_await Seconds(WaitTime);
}

void NodeAnimationToggle::Play(const std::string& state) {
    if (TargetAnimator && !state.empty()) TargetAnimator->Play(state);
}

void NodeStageToggle::TurnOn() {
    const NodeMetaData* data = Node ? Node->PersistentData.get() : nullptr;
    // The state alone isn't enough, since ChapterMap::GetPassedNode() sets it to Passed before the
    // celebration. The comparison relies on the order of NodeState. Without a node or a record,
    // the open state is shown.
    Play(data && data->State >= NodeState::Passed && !data->FirstPassRunning ? WonState : OpenState);
}
void NodeStageToggle::Play(const std::string& state) {
    if (TargetAnimator && !state.empty()) TargetAnimator->Play(state);
}

void NodeWaterMaterialToggle::TurnOn() {
    // 1 is also the value that NodeWaterMaterialEvent blends to.
    if (MaterialAnimator) MaterialAnimator->SetBlend(1, true);
}
void NodeWaterMaterialToggle::TurnOff() {
    if (MaterialAnimator) MaterialAnimator->SetBlend(0, true);
}

}  // namespace game
