#pragma once
// Effects that last until they are switched off. Animation clips and buttons call these methods by name.

#include "engine/anim/animator.h"
#include "engine/anim/particles.h"
#include "engine/scene/reference.h"

namespace game {

// Controls an animator with the triggers "Activate" and "Deactivate", whose clips play and stop the particles.
class PersistentVFXController final : public engine::Component {
public:
    std::vector<engine::Ref<engine::Particles>> ParticleFX;
    engine::Ref<engine::Animator> Animator;
    bool ActivateWhenEnabled = false;
    bool IsActive = false;

    // These three do nothing while the animator can't play, except that a toggle still flips IsActive.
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

// Switches several persistent effects together.
class VFXEventHandler final : public engine::Component {
public:
    std::vector<engine::Ref<PersistentVFXController>> PersistentVFXControllers;

    void EnablePersistentVFX();
    void DisablePersistentVFX();

    DESCRIBE(VFXEventHandler, base(engine::Component), fields(PersistentVFXControllers),
             method(EnablePersistentVFX, DisablePersistentVFX))
};

}  // namespace game
