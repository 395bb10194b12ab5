#pragma once
// What comes alive once the player has got to a point of the main path: animations and particles, played once.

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
    void PlayAnimator(int index);  // nothing where there is none
    void PlayAnimators();
    void ResetAnimators();
    void PlayParticleSystem(int index);
    void PlayParticleSystems();

    DESCRIBE(MapProgressionZone, base(engine::Component), fields(ZoneAnimators, ZonePFX),
             method(Reveal, Reset, PlayAnimator, PlayAnimators, ResetAnimators, PlayParticleSystem,
                    PlayParticleSystems))
};

}  // namespace game
