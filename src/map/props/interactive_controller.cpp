/*
 * Turns taps on a prop into state changes, and these into a flash and an animation or a move of
 * the camera. The first tap leads from Undeployed to Deploying, where further taps are ignored
 * until InteractiveDeployed sets Deployed and completes the linked event. Each later tap gives
 * DeployedRepeat. OnStart has to run before the first tap, because it sets the path and the camera
 * that SetState and GoOrReturn use.
 */
#include "map/props/interactive_controller.h"

#include "engine/core/clock.h"
#include "map/camera/map_camera_controller.h"
#include "map/path/automated_path_controller.h"
#include "map/path/map_path_event.h"
#include "map/path/path_manager.h"

namespace game {

REGISTER(InteractiveController)

const engine::Expects<InteractiveController> InteractiveController::expects{{"Touch", {"InteractiveDeployed"}}};

void InteractiveController::OnStart() {
    PathManager = game::PathManager::Instance();
    PathController = PathManager->GetPathController(PathIndex);
    CameraController = MapCameraController::Instance();
}

void InteractiveController::OnEnable() {
    // The gesture is made once and kept, because another handler with each enabling would answer
    // one tap several times.
    if (!touch_) {
        touch_ = std::make_unique<engine::TapGesture>();
        touch_->BindTo(GetObject());
        touch_->Changed.Add(this, [this](const engine::Gesture& gesture) {
            if (gesture.State() == engine::GestureState::Ended && touchable) InteractiveTouched();
        });
    }
    engine::Gestures::Add(*touch_);
}

void InteractiveController::OnDisable() {
    engine::Gestures::Remove(*touch_);
}

void InteractiveController::InteractiveTouched() {
    if (CurrentState == InteractiveState::Undeployed)
        SetState(InteractiveState::Deploying);
    else if (CurrentState != InteractiveState::Deploying)
        SetState(InteractiveState::DeployedRepeat);
}

void InteractiveController::SetState(InteractiveState state) {
    CurrentState = state;
    touchable = state != InteractiveState::Deploying;
    if (state == InteractiveState::Deployed) SetMaterialProperties(0.5f, 0.5f);
    if (state != InteractiveState::Deploying && state != InteractiveState::DeployedRepeat) return;
    const bool first = state == InteractiveState::Deploying;
    // The first flash fades out completely, while a repeated one leaves a faint light of strength
    // 0.3.
    Start(first ? Flash(0, 0.1f) : Flash(0.3f, 1));
    if (AnimationOnly)
        engine::Play(m_Animator, "Touch", this);
    else if (first)
        CameraController->SetActivePath(PathIndex, false);
    else
        GoOrReturn();
}

// A further tap leads to the side path, or back from there.
void InteractiveController::GoOrReturn() {
    // For any other kind of path the cast gives null, and a further tap only flashes.
    auto* path = dynamic_cast<AutomatedSwipablePathController*>(PathController.Get());
    if (path && path->IsActive)
        path->MotionDirection = SplineFollower::Direction::Backward;
    else if (path)
        CameraController->SetActivePath(path, false);
}

void InteractiveController::InteractiveDeployed() {
    SetState(InteractiveState::Deployed);
    auto* path = dynamic_cast<AutomatedPath*>(PathController.Get());
    // A negative index means that no event waits. With two events, 0 and 1 are valid and 2 returns
    // here.
    if (!path || LinkedEventID < 0 || LinkedEventID >= int(path->PathEvents.size())) return;
    if (MapPathEvent* event = path->PathEvents[size_t(LinkedEventID)]) event->EventComplete(path);
}

void InteractiveController::Reset() {
    CurrentState = InteractiveState::Undeployed;
    touchable = true;
    if (m_Animator) m_Animator->Trigger("Reset");
}

engine::Routine InteractiveController::Flash(float endStrength, float endPower) {
    float strength = 1, power = 0.1f;
    SetMaterialProperties(strength, power);
    co_await engine::Seconds(0.1f);
    // Each frame covers a share of the remaining gap, so strength alone would never quite arrive.
    // From 1 to 0.3 at 60 frames per second, the gap shrinks by a twentieth per frame and falls
    // below 0.01 after about 1.4 seconds. The last call then sets the exact values.
    for (; std::abs(endStrength - strength) > 0.01f; co_await engine::NextFrame()) {
        strength = engine::Lerp(strength, endStrength, engine::Clock::Delta() * 3);
        power = engine::Lerp(power, endPower, engine::Clock::Delta() * 3);
        SetMaterialProperties(strength, power);
    }
    SetMaterialProperties(endStrength, endPower);
}

// On sprites, the light shows as a white tint of half its strength.
void InteractiveController::SetMaterialProperties(float strength, float power) {
    for (const auto& mesh : Meshes) {
        if (!mesh) continue;
        // Starts from the present overrides, so that other values among them are kept.
        engine::MaterialValues values = mesh->Overrides();
        values.SetFloat("_FresnelStrength", strength);
        values.SetFloat("_FresnelPower", power);
        mesh->SetOverrides(values);
        if (auto* sprite = dynamic_cast<engine::SpriteRenderer*>(mesh.Get())) sprite->SetWhite(strength * 0.5f);
    }
}

}  // namespace game
