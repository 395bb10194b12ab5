/*
 * Moves the fog between two densities, either at once or by damping it a little each frame.
 * EnableFog only picks the target. The running Change reads that target anew in each step, so one
 * routine can serve several calls. Both ways end in SetFogToTarget, which also decides whether the
 * renderer stays on.
 */
#include "core/fx/fog_controller.h"

#include "engine/core/clock.h"

namespace game {

REGISTER(FogController)

namespace {
constexpr float kVisible = 0.01f, kNearEnough = 0.05f;
}  // namespace

void FogController::SetTarget(bool enabled) {
    fogged_ = enabled;
    target_ = enabled ? Density{CloseFogFade, CloseFogAlpha} : Density{FarFogFade, FarFogAlpha};
}

void FogController::EnableFog(bool enabled, bool instant) {
    SetTarget(enabled);
    // If a change is running, this makes the current density equal to the target, so its loop ends
    // at the next step.
    if (instant)
        SetFogToTarget();
    else if (!change_)
        change_ = Start(Change());
}

engine::Routine FogController::EnableFog(bool enabled) {
    EnableFog(enabled, false);
    co_await change_;
}

void FogController::SetFogToTarget() {
    now_ = target_;
    Apply();
    if (FogRenderer) FogRenderer->SetEnabled(target_.alpha >= kVisible);
}

void FogController::Apply() {
    if (!FogRenderer) return;
    // Starts from the present overrides, so that other values set on the renderer survive.
    engine::MaterialValues values = FogRenderer->Overrides();
    values.SetColor("_TintColor", FogColor.WithAlpha(now_.alpha));
    values.SetFloat("_InvFade", now_.fade);
    FogRenderer->SetOverrides(values);
}

engine::Routine FogController::Change() {
    if (FogRenderer && target_.alpha > kVisible) FogRenderer->SetEnabled(true);
    Density speed;
    // Only alpha decides when the change is over. With a target of 0, the loop stops at 0.05 or
    // below, and the rest is a jump to 0 that turns the renderer off.
    while (std::abs(target_.alpha - now_.alpha) > kNearEnough) {
        const float step = engine::Clock::Delta();
        now_.fade = engine::SmoothDamp(now_.fade, target_.fade, speed.fade, FogFadeTime, step);
        now_.alpha = engine::SmoothDamp(now_.alpha, target_.alpha, speed.alpha, FogAlphaTime, step);
        Apply();
        co_await engine::NextFrame();
    }
    SetFogToTarget();
}

}  // namespace game
