/*
 * Switches lasting effects through animator triggers. A handler passes the call to each of its
 * controllers, which fire the trigger; the particles are played and stopped by separate methods.
 */
#include "ui/fx/persistent_vfx.h"

namespace game {

REGISTER(PersistentVFXController, VFXEventHandler)

void PersistentVFXController::Switch(bool on) {
    // The animator's IsActiveAndEnabled() may still be false here: when a whole branch is activated, the animator may
    // come after this component.
    const bool can_play = Animator && Animator->Enabled() && Animator->GetObject()->ActiveInHierarchy();
    // IsActive stays as it was, since no trigger was fired.
    if (!can_play) return;
    Animator->Trigger(on ? "Activate" : "Deactivate");
    IsActive = on;
}

void PersistentVFXController::TogglePersistentFX() {
    // Flipped here so that the change also holds when Switch() returns early; otherwise Switch()
    // sets the same value again.
    IsActive = !IsActive;
    Switch(IsActive);
}

void PersistentVFXController::PlayParticleVFX() {
    for (const auto& particles : ParticleFX)
        if (particles) particles->Play();
}

void PersistentVFXController::StopParticleVFX() {
    for (const auto& particles : ParticleFX)
        if (particles) particles->Stop();
}

void PersistentVFXController::OnEnable() {
    if (ActivateWhenEnabled) EnablePersistentFX();
}

void VFXEventHandler::EnablePersistentVFX() {
    for (const auto& effect : PersistentVFXControllers)
        if (effect) effect->EnablePersistentFX();
}

void VFXEventHandler::DisablePersistentVFX() {
    for (const auto& effect : PersistentVFXControllers)
        if (effect) effect->DisablePersistentFX();
}

}  // namespace game
