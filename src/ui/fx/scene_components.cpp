/*
 * Gives scene objects small, independent behaviours: following a target, loading the scene "Root",
 * passing a focal point to a material, and controlling an animator.
 */
#include "ui/fx/scene_components.h"

#include "engine/core/clock.h"
#include "engine/core/scene.h"

namespace game {

REGISTER(LookAtFollow, SceneLoader, PanelParallaxController, AnimatorEnabler, OnClickPlay, ComingSoonAnimController)

void LookAtFollow::Update() {
    if (!mTarget) return;
    engine::Object& self = *GetObject();
    const engine::Vec3 way = mTarget->Position() - self.Position(), ahead = engine::Normalized(way);
    // At the target's own position there is no direction to turn to.
    if (ahead == engine::Vec3()) return;
    // Pitch and yaw of the unit vector: (1, 0, 0) gives a yaw of 90 degrees, and y = 0.5 a pitch
    // of -30.
    self.SetRotation(engine::Quaternion::Euler(engine::Vec3(-std::asin(ahead.y), std::atan2(ahead.x, ahead.z), 0) *
                                               engine::kToDegrees));
    if (engine::Length(way) > mOffset) self.SetPosition(self.Position() + ahead * (mSpeed * engine::Clock::Delta()));
}

engine::Routine SceneLoader::Load() {
    engine::Scene* root = co_await engine::Scene::Load("Root");
    co_await engine::Seconds(5);
    engine::Scene::SetActive(root);
}

void PanelParallaxController::OnEnable() {
    if (!PanelRenderer || !FocalPositionTransform) return;
    engine::MaterialValues values;
    // Read only when the component is enabled; a focal object that moves later isn't followed.
    values.SetVector("_FocalPosition", FocalPositionTransform->Position());
    PanelRenderer->SetOverrides(values);
}

void AnimatorEnabler::Switch(bool on) {
    if (auto* animator = Get<engine::Animator>()) animator->SetEnabled(on);
}

void OnClickPlay::OnPress(const engine::PointerEventData&) {
    if (auto* animator = Get<engine::Animator>()) animator->Trigger("Touch");
}

void ComingSoonAnimController::OnStart() {
    // Freezes the animator in its pose but leaves it enabled.
    if (Anims) Anims->speed = 0;
}

}  // namespace game
