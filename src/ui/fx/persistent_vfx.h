#pragma once
// Effects that stay until they are told to go. Clips and buttons call their methods by name.

#include "engine/anim/animator.h"
#include "engine/anim/particles.h"
#include "engine/scene/reference.h"

namespace game {

// An animator with the triggers "Activate" and "Deactivate", whose clips play and stop the particles.
class PersistentVFXController final : public engine::Component {
public:
    std::vector<engine::Ref<engine::Particles>> ParticleFX;
    engine::Ref<engine::Animator> Animator;
    bool ActivateWhenEnabled = false;
    bool IsActive = false;

    // Nothing happens while the animator can't play; only a toggle counts even then.
    void EnablePersistentFX() { Switch(true); }
    void DisablePersistentFX() { Switch(false); }
    void TogglePersistentFX();
    void PlayParticleVFX();
    void StopParticleVFX();

    void OnEnable() override;

    DESCRIBE(PersistentVFXController, base(engine::Component), fields(ParticleFX, Animator, ActivateWhenEnabled),
             method(EnablePersistentFX, DisablePersistentFX, TogglePersistentFX, PlayParticleVFX, StopParticleVFX))

private:
    void Switch(bool on);
};

// Switches several of them.
class VFXEventHandler final : public engine::Component {
public:
    std::vector<engine::Ref<PersistentVFXController>> PersistentVFXControllers;

    void EnablePersistentVFX();
    void DisablePersistentVFX();

    DESCRIBE(VFXEventHandler, base(engine::Component), fields(PersistentVFXControllers),
             method(EnablePersistentVFX, DisablePersistentVFX))
};

}  // namespace game
