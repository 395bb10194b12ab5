/*
 * Pulls the live particles of one system toward a destination and hands each arrival to a virtual
 * hook. Activate() fixes the geometry of the flight; LateUpdate() then steers and counts until the
 * source has run dry or enough particles have arrived, and calls the closing hook. The reward
 * variant overrides both hooks to split a whole number among the arrivals, so
 * InitialiseRewardAmounts() has to run before the first of them.
 */
#include "combat/hud/particle_attractor.h"

#include <algorithm>
#include <cmath>

namespace game {

using engine::Vec3;

REGISTER(ParticleLerpAttractor)
REGISTER(RewardDrawerParticleLerpAttractor)

namespace {
constexpr Vec3 kForward{0, 0, 1};
}

void ParticleLerpAttractor::OnStart() {
    if (StartActive) Activate(nullptr);
}

void ParticleLerpAttractor::Activate(DataPtr data) {
    if (!ParticleSource) ParticleSource = Get<engine::Particles>();
    GetObject()->SetActive(true);
    if (ElementalMatchEffect) ElementalMatchEffect->burst = 0;  // no flash yet: the source's Play() starts it, too
    ParticleData = std::move(data);
    // Comes before the next three lines, which derive from SourceToDestination. They stay as they
    // were at the start, even if MovingDestination later updates the vector itself.
    CalculateDestinationPosition();
    InitialDistance = Length(SourceToDestination);
    MainDirection = Normalized(SourceToDestination);
    // Lies in the XY plane at a right angle to the flight: (1, 0, 0) gives (0, -1, 0). A flight
    // straight along Z gives a zero vector, and so no bend.
    OrthogonalDirection = Cross(MainDirection, kForward);
    Active = true;
}

void ParticleLerpAttractor::CalculateDestinationPosition() {
    if (!Destination || !ParticleSource) return;
    const bool in_world = ParticleSource->in_world;
    // In local space the flight starts at the origin, so the destination must be brought into that
    // space as well before the two are subtracted.
    StartPosition = in_world ? GetObject()->Position() : Vec3();
    DestinationPosition = Destination->Position();
    if (!in_world) DestinationPosition = ParticleSource->GetObject()->WorldMatrix().Inverse() * DestinationPosition;
    SourceToDestination = DestinationPosition - StartPosition;
}

int ParticleLerpAttractor::GetSubParticleCount() const {
    int count = 0;
    if (!ParticleSource) return count;
    for (engine::Particles* particles : ParticleSource->GetObject()->GetAllInChildren<engine::Particles>())
        if (particles != ParticleSource.Get()) count += int(particles->Live().size());
    return count;
}

Vec3 ParticleLerpAttractor::DirectionFor(const engine::Particle& particle) const {
    const Vec3 direction = Normalized(DestinationPosition - particle.position);
    if (!UseCenterLineOffsetCurve || InitialDistance <= 0) return direction;
    const Vec3 way = particle.position - StartPosition;
    // Signed, so that a positive curve pushes a particle further to the side it is already on.
    // With a flight of (10, 0, 0) and a particle at (5, 2, 0) from the start, the product is -20,
    // clamped to -10 by a limit of 10; progress is 5 / 10 = 0.5. A particle on the line gets 0 and
    // flies straight.
    const float side = std::clamp(Dot(Cross(way, SourceToDestination), kForward), -OrthogonalLimit, OrthogonalLimit);
    const float progress = engine::Clamp01(std::abs(Dot(way, Normalized(SourceToDestination))) / InitialDistance);
    return Normalized(direction +
                      OrthogonalDirection * (CenterLineOffsetCurve.At(progress) * side * OrthogonalAmplitude));
}

void ParticleLerpAttractor::LateUpdate() {
    if (!Active) return;
    if (!ParticleSource) {
        Active = false;
        return;
    }
    const std::span<engine::Particle> live = ParticleSource->Live();
    AliveParticleCount = int(live.size());
    const bool all_gone = live.empty() && !ParticleSource->IsAlive(false);  // and no more will come out
    if (all_gone || ParticlesAtDestinationCount >= ParticleSource->most) {
        // State is reset before the hook, so a listener can call Activate() for another flight
        // without having it switched off again here.
        Active = false;
        ParticlesAtDestinationCount = 0;
        return OnAllParticlesAtDestination(this, {CombatEffectType, ParticleData});
    }
    if (MovingDestination) CalculateDestinationPosition();
    const float seconds = engine::Clock::Delta();
    if (seconds <= 0) return;  // during a pause, an arrived particle must not be counted again
    ElapsedTime += seconds;
    int arrived = 0;
    for (engine::Particle& particle : live) {
        // Adds to the velocity instead of replacing it, so the motion from emission fades in
        // gradually: MaxSpeed 4 and a multiplier of 1 add 0.2 in a frame of 0.05 s.
        particle.velocity += DirectionFor(particle) * (MaxSpeed * SpeedMultiplierCurve.At(particle.age) * seconds);
        if (Length(DestinationPosition - particle.position) >= DistanceThresholdForArrival) continue;
        ++arrived;
        // Ages the particle to just before its end, 1.999 for a life of 2, instead of removing it
        // from the span during the loop. max() keeps an older one from getting younger.
        if (KillParticlesOnArrival) particle.age = std::max(particle.age, particle.life - 0.001f);
    }
    // Call the listeners last, because they may change the particles.
    for (int i = 0; i < arrived; ++i) {
        ShowMatch();
        // Counted before the hook, so listeners see a number that includes this arrival.
        ++ParticlesAtDestinationCount;
        OnParticleAtDestination(this, {});
    }
}

// Plays a flash at the destination if the particles have the element of the player's creature on the field.
void ParticleLerpAttractor::ShowMatch() {
    if (!ElementalMatchEffect) return;
    ElementalMatchEffect->burst = IsElementalMatch ? 1 : 0;
    if (!IsElementalMatch) return;
    if (Destination) ElementalMatchEffect->GetObject()->SetPosition(Destination->Position());
    ElementalMatchEffect->Play();
}

void RewardDrawerParticleLerpAttractor::InitialiseRewardAmounts(int maxParticles, float totalToAdd) {
    // At least 1, because the total is divided by it below.
    MaxParticles = RunningParticleCount = std::max(maxParticles, 1);
    TotalToAdd = RunnningTotal = int(std::floor(totalToAdd));
    if (!ParticleSource) ParticleSource = Get<engine::Particles>();
    if (ParticleSource) ParticleSource->most = MaxParticles;
    // Whole-number division: 25.7 for 10 particles becomes 25, or 2 each. Nine deliver 18 and the
    // last one 7.
    ParticleValue = TotalToAdd / MaxParticles;
}

void RewardDrawerParticleLerpAttractor::OnParticleAtDestination(ParticleLerpAttractor* sender,
                                                                const ParticleLerpEventArgs& args) {
    const int value = RunningParticleCount < 2 ? RunnningTotal : ParticleValue;  // the last particle carries the rest
    --RunningParticleCount;
    RunnningTotal -= value;
    ParticleAtDestinationEvent.Raise(sender, {args.EffectType, std::make_shared<RewardParticleData>(value)});
}

void RewardDrawerParticleLerpAttractor::OnAllParticlesAtDestination(ParticleLerpAttractor* sender,
                                                                    const ParticleLerpEventArgs& args) {
    if (RunningParticleCount > 0) {  // some have died on the way, or animations are skipped: deliver the rest
        // Makes the next call treat this as the last particle. If 8 of 10 arrived with 2 each out
        // of 25, it delivers the remaining 9 at once.
        RunningParticleCount = 1;
        OnParticleAtDestination(sender, {});
    }
    AllParticlesAtDestinationEvent.Raise(sender, args);
    // Refilled after the events, so another flight can pay out the same amounts without a new
    // setup.
    RunnningTotal = TotalToAdd;
    RunningParticleCount = MaxParticles;
}

}  // namespace game
