#pragma once
// Steers the particles of a system to a destination, counts those that arrive, and reports when the flight is over.
//
//   attractor->Activate(nullptr);
//   attractor->ParticleSource->Play();

#include <memory>

#include "content/types/effect_type.h"
#include "engine/anim/particles.h"
#include "engine/core/event.h"
#include "engine/scene/reference.h"

namespace game {

class ParticleLerpAttractor : public engine::Component {
public:
    // Data for the listeners. What was passed to Activate() is reported at the end of the flight. The arrival of a
    // single particle is reported without data, unless it carries a part of a reward: see RewardParticleData.
    struct ParticleMetaData {
        virtual ~ParticleMetaData() = default;
    };
    using DataPtr = std::shared_ptr<const ParticleMetaData>;
    struct ParticleLerpEventArgs {
        game::EffectType EffectType = game::EffectType::Invalid;
        DataPtr ParticleData;

        template <class T>
        const T* GetTypedParticleData() const {
            return dynamic_cast<const T*>(ParticleData.get());
        }
    };
    using ArrivalEvent = engine::Event<ParticleLerpAttractor*, const ParticleLerpEventArgs&>;

    EffectType CombatEffectType = EffectType::Invalid;
    ArrivalEvent ParticleAtDestinationEvent;      // for each particle that arrives
    ArrivalEvent AllParticlesAtDestinationEvent;  // the flight is over
    bool StartActive = false;
    bool MovingDestination = false;
    engine::Ref<engine::Particles> ParticleSource;  // null: the one on the same object
    engine::Ref<engine::Object> Destination;
    float DistanceThresholdForArrival = 1;
    bool KillParticlesOnArrival = false;  // false: a particle that stays at the destination is counted in every frame
    float MaxSpeed = 1;
    engine::Curve SpeedMultiplierCurve;  // by the age of a particle, in seconds
    bool UseCenterLineOffsetCurve = false;
    engine::Curve CenterLineOffsetCurve;  // how far paths bend away from a straight line, over the progress from 0 to 1
    float OrthogonalAmplitude = 1, OrthogonalLimit = 10;
    bool IsElementalMatch = false;
    engine::Ref<engine::Particles> ElementalMatchEffect;

    bool Active = false;
    int AliveParticleCount = 0;
    int ParticlesAtDestinationCount = 0;
    float ElapsedTime = 0;  // total time of all flights, in seconds
    DataPtr ParticleData;

    void Activate(DataPtr data);
    void SetParticleData(DataPtr data) { ParticleData = std::move(data); }
    int GetSubParticleCount() const;  // live particles of the systems below the source

    void OnStart() override;
    void LateUpdate() override;  // after new particles have been emitted

protected:
    virtual void OnParticleAtDestination(ParticleLerpAttractor* sender, const ParticleLerpEventArgs& args) {
        ParticleAtDestinationEvent.Raise(sender, args);
    }
    virtual void OnAllParticlesAtDestination(ParticleLerpAttractor* sender, const ParticleLerpEventArgs& args) {
        AllParticlesAtDestinationEvent.Raise(sender, args);
    }

private:
    void CalculateDestinationPosition();
    void ShowMatch();
    engine::Vec3 DirectionFor(const engine::Particle& particle) const;

    // All in the coordinate space of the particles.
    engine::Vec3 StartPosition, DestinationPosition, SourceToDestination;
    engine::Vec3 MainDirection, OrthogonalDirection;
    float InitialDistance = 0;

    DESCRIBE(ParticleLerpAttractor, base(Component),
             fields(CombatEffectType, StartActive, MovingDestination, ParticleSource, DistanceThresholdForArrival,
                    KillParticlesOnArrival, MaxSpeed, SpeedMultiplierCurve, UseCenterLineOffsetCurve,
                    CenterLineOffsetCurve, OrthogonalAmplitude, OrthogonalLimit, ElementalMatchEffect),
             optional(Destination))
};

// Divides a reward among the particles, which together carry all of it.
class RewardDrawerParticleLerpAttractor final : public ParticleLerpAttractor {
public:
    struct RewardParticleData final : ParticleMetaData {
        explicit RewardParticleData(int value) : ParticleValue(value) {}
        int ParticleValue;
    };

    int MaxParticles = 0, TotalToAdd = 0, ParticleValue = 0;
    int RunnningTotal = 0, RunningParticleCount = 0;  // reward and particles that haven't arrived yet

    void InitialiseRewardAmounts(int maxParticles, float totalToAdd);

protected:
    void OnParticleAtDestination(ParticleLerpAttractor* sender, const ParticleLerpEventArgs& args) override;
    void OnAllParticlesAtDestination(ParticleLerpAttractor* sender, const ParticleLerpEventArgs& args) override;

    DESCRIBE(RewardDrawerParticleLerpAttractor, base(ParticleLerpAttractor), optional(ElementalMatchEffect))
};

}  // namespace game
