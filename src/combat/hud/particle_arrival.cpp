/*
 * Plays the emitter that belongs to the type of the arriving particles, and does nothing if that
 * emitter is null.
 */
#include "combat/hud/particle_arrival.h"

#include "engine/scene/reference.h"

namespace game {

REGISTER(ParticleArrivalVFX)

void ParticleArrivalVFX::PlayArrivalVFX(ParticleType particleType) {
    if (particleType == ParticleType::Healing && HealingEmitter) HealingEmitter->Play();
    if (particleType == ParticleType::DangerZone && DangerZoneEmitter) DangerZoneEmitter->Play();
}

}  // namespace game
