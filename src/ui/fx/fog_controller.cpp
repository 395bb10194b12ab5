/*
 * Moves the fog's values towards a target and hands them to the renderer. EnableFog() sets the
 * target, which Transition() reads anew in each frame, so a running fade can change direction.
 * Both the fade and the instant change end in SetFogToTarget().
 */
#include "ui/fx/fog_controller.h"

#include "engine/core/clock.h"

namespace game {

REGISTER(FogController)

namespace {
constexpr float kMinVisibleAlpha = 0.01f, kAlphaTolerance = 0.05f;
}  // namespace

void FogController::EnableFog(bool enabled, bool instant) {
    fogged_ = enabled;
    TargetFogFade = enabled ? CloseFogFade : FarFogFade;
    TargetFogAlpha = enabled ? CloseFogAlpha : FarFogAlpha;
    // A fade that is still running finds alpha at its target on its next check, and ends.
    if (instant)
        SetFogToTarget();
    else if (!transition_)
        transition_ = Start(Transition());
}

engine::Routine FogController::EnableFog(bool enabled) {
    EnableFog(enabled, false);
    co_await transition_;
}

void FogController::SetFogToTarget() {
    CurrentFogFade = TargetFogFade;
    CurrentFogAlpha = TargetFogAlpha;
    UpdateMaterialPropertyBlock();
    if (FogRenderer) FogRenderer->SetEnabled(TargetFogAlpha >= kMinVisibleAlpha);
}

void FogController::UpdateMaterialPropertyBlock() {
    if (!FogRenderer) return;
    // Starts from the present overrides, to keep those set elsewhere.
    engine::MaterialValues values = FogRenderer->Overrides();
    values.SetColor("_TintColor", FogColor.WithAlpha(CurrentFogAlpha));
    values.SetFloat("_InvFade", CurrentFogFade);
    FogRenderer->SetOverrides(values);
}

engine::Routine FogController::Transition() {
    // SetFogToTarget() may have switched the renderer off when the fog last cleared.
    if (FogRenderer && TargetFogAlpha > kMinVisibleAlpha) FogRenderer->SetEnabled(true);
    float fade_speed = 0, alpha_speed = 0;
    // SmoothDamp() only creeps up to its target, so the last 0.05 is a jump. Fade isn't checked,
    // and jumps from wherever it is.
    while (std::abs(TargetFogAlpha - CurrentFogAlpha) > kAlphaTolerance) {
        const float step = engine::Clock::Delta();
        CurrentFogFade = engine::SmoothDamp(CurrentFogFade, TargetFogFade, fade_speed, FogFadeTime, step);
        CurrentFogAlpha = engine::SmoothDamp(CurrentFogAlpha, TargetFogAlpha, alpha_speed, FogAlphaTime, step);
        UpdateMaterialPropertyBlock();
        co_await engine::NextFrame();
    }
    SetFogToTarget();
}

}  // namespace game
