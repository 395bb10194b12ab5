#pragma once
// What is seen where things from the board arrive.

#include "board/fx/procedural_anim_pool.h"
#include "engine/core/object.h"

namespace game {

class ParticleArrivalVFX final : public engine::Component {
public:
    void PlayArrivalVFX(ParticleType particleType);
    DESCRIBE(ParticleArrivalVFX, base(Component))
};

}  // namespace game
