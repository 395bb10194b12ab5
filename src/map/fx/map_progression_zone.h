#pragma once
// Animations and particles at a point of the main path. The animations play when RecenterToProgression() of the path
// first goes there.

#include "engine/anim/animator.h"
#include "engine/anim/particles.h"
#include "engine/scene/reference.h"

namespace game {

class MapProgressionZone final : public engine::Component {
public:
    bool IsUnlocked = false;
    std::vector<engine::Ref<engine::Animator>> ZoneAnimators;
    std::vector<engine::Ref<engine::Particles>> ZonePFX;

    void Reveal();
    void Reset();
    void PlayAnimator(int index);  // no-op if the index is out of range
    void PlayAnimators();
    void ResetAnimators();
    void PlayParticleSystem(int index);
    void PlayParticleSystems();

    DESCRIBE(MapProgressionZone, base(engine::Component), fields(ZoneAnimators), optional(ZonePFX),
             method(Reveal, Reset, PlayAnimator, PlayAnimators, ResetAnimators, PlayParticleSystem,
                    PlayParticleSystems))
};

}  // namespace game
