#pragma once
// The effect where particles from the board arrive.

#include "board/fx/procedural_anim_pool.h"
#include "engine/anim/particles.h"
#include "engine/core/object.h"

namespace game {

class ParticleArrivalVFX final : public engine::Component {
public:
    engine::Ref<engine::Particles> DangerZoneEmitter, HealingEmitter;
    void PlayArrivalVFX(ParticleType particleType);  // shows something only for Healing and DangerZone
    DESCRIBE(ParticleArrivalVFX, base(Component), fields(DangerZoneEmitter, HealingEmitter))
};

}  // namespace game
