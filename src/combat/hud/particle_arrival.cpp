#include "combat/hud/particle_arrival.h"

#include "engine/base/not_built.h"
#include "engine/scene/reference.h"

namespace game {

REGISTER(ParticleArrivalVFX)

void ParticleArrivalVFX::PlayArrivalVFX(ParticleType particleType) {
    NOT_BUILT("battles");
}

}  // namespace game
