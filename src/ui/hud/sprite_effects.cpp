#include "ui/hud/sprite_effects.h"

#include "navigation/state_manager.h"

namespace game {

REGISTER(SpriteGlow)
REGISTER(Billboarder)

void SpriteGlow::OnEnable() {
    spriteRenderer = Get<engine::SpriteRenderer>();
    UpdateOutline(true);
}

void SpriteGlow::UpdateOutline(bool outline) {
    if (!spriteRenderer) return;
    engine::MaterialValues values = spriteRenderer->Overrides();
    values.SetFloat("_Outline", outline ? 1 : 0);
    values.SetColor("_OutlineColor", GlowColor);
    values.SetFloat("_OutlineSize", float(OutlineWidth));
    spriteRenderer->SetOverrides(values);
}

void Billboarder::Update() {
    if (!OnlyUpdateOnStart) UpdateOrientation();
}

// Every sprite looks along the line from the camera to the origin of the world, so that sprites in a row stay parallel.
void Billboarder::UpdateOrientation() {
    const engine::Camera* camera =
        StateManager::IsNull() ? nullptr : StateManager::Instance()->CurrentSceneCamera.Get();
    if (!camera) return;
    const engine::Vec3 ahead = engine::Normalized(-camera->GetObject()->Position());
    if (ahead == engine::Vec3()) return;
    GetObject()->SetRotation(engine::Quaternion::Euler(
        {-std::asin(ahead.y) * engine::kToDegrees, std::atan2(ahead.x, ahead.z) * engine::kToDegrees, 0}));
}

}  // namespace game
