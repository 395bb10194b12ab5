/*
 * Drives the fog through one number, darken, which Show copies to the blend materials. SetFog
 * jumps to an end value, while Glide sets a target that the Transition routine approaches frame by
 * frame. The WaitFor routines watch inTransition to learn when it is done.
 */
#include "map/fx/area_fog_controller.h"

#include "engine/core/clock.h"
#include "engine/view/material_values.h"

namespace game {

REGISTER(AreaFogController)

void AreaFogController::Initialise() {
    SetShaderPivotVariables();
    SetFogEnable();
    SetParticlesDisabled();
}

void AreaFogController::SetShaderPivotVariables() {
    // The position is read once per call, so this must be called again if the object moves.
    const engine::Vec3 here = GetObject()->Position();
    for (const std::string& material : blendMaterials) {
        engine::MaterialValues::Shared(material).SetFloat("_YPivot", here.y);
        engine::MaterialValues::Shared(material).SetFloat("_ZPivot", here.z);
    }
}

void AreaFogController::Show() {
    for (const std::string& material : blendMaterials)
        engine::MaterialValues::Shared(material).SetFloat("_Darken", darken);
}

void AreaFogController::SetFog(bool enabled) {
    fogSetToEnable = enabled;
    // Setting both values also ends a running transition, which finds no distance left on its next
    // frame.
    darken = darkenTarget = enabled ? 1.0f : 0.0f;
    Show();
}

void AreaFogController::SetFogDisable() {
    SetFog(false);
    SetParticlesEnabled();
}

void AreaFogController::Glide(bool enabled) {
    fogSetToEnable = enabled;
    darkenTarget = enabled ? 1.0f : 0.0f;
    // A running transition picks up the new target by itself. A second one would move darken twice
    // per frame.
    if (!inTransition) Start(Transition());
}

engine::Routine AreaFogController::Transition() {
    inTransition = true;
    // SmoothDamp keeps its velocity here between frames, so a change of target turns the fog round
    // without a jerk.
    float speed = 0;
    for (float time = 0; std::abs(darkenTarget - darken) >= targetThreshold && time < longestTransition;
         co_await engine::NextFrame()) {
        darken = engine::SmoothDamp(darken, darkenTarget, speed, smoothTime, engine::Clock::Delta());
        Show();
        time += engine::Clock::Delta();
    }
    // The loop stops just short of the target or at the time limit, so the exact value is set
    // here.
    darken = darkenTarget;
    Show();
    inTransition = false;
}

engine::Routine AreaFogController::WaitForFogEnable() {
    SetFogEnableSmooth();
    co_await engine::Until([this] { return !inTransition; });
}

engine::Routine AreaFogController::WaitForFogDisable() {
    SetFogDisableSmooth();
    co_await engine::Until([this] { return !inTransition; });
    SetParticlesEnabled();
}

void AreaFogController::SetParticlesEnabled() {
    for (const auto& particles : particleSystems)
        if (particles) particles->Play();
}
void AreaFogController::SetParticlesDisabled() {
    for (const auto& particles : particleSystems)
        if (particles) particles->Stop();
}

}  // namespace game
