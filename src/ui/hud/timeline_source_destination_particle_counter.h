#pragma once
// Moves an amount from one shown number to another as particles arrive, each with its share. For rewards that fly to
// their counter. Works with or without a timeline.

#include "engine/anim/particles.h"
#include "ui/hud/source_destination_reward_counter.h"

namespace game {

class TimelineSourceDestinationParticleCounter final : public engine::Component, public engine::ITimelineTarget {
public:
    int SourceValue() const { return source_; }
    int DestinationValue() const { return destination_; }
    engine::Ref<engine::Text>& SourceValueText() { return source_.Text; }

    void SetValues(int sourceValue, int destinationValue, int valueFromSourceToDestination, int numParticles);
    void Activate();  // sends off the particles; no-op while they are flying
    bool Active = false;
    void ForceComplete();
    void CheckForTimelineJump();

    void DuringClip(engine::Director& director, const engine::TimelineClip& clip, float time) override;
    void OutsideClip(engine::Director& director, const engine::TimelineClip& clip) override;

    DESCRIBE(TimelineSourceDestinationParticleCounter, base(engine::Component), stored(source_.Text, "SourceValueText"),
             stored(destination_.Text, "DestinationValueText"), fields(ParticleAttractor), optional(Destination))

private:
    void Bind(engine::Director& director, const engine::TimelineClip& clip);
    void HandleParticleAtDestination(engine::Particle);
    void HandleAllParticlesAtDestination() { End(); }
    void Listen(bool on);
    void End();

    ShownNumber source_, destination_;
    engine::Ref<engine::Particles> ParticleAttractor;
    engine::Ref<engine::Object> Destination;

    engine::Ref<engine::Director> OwningDirector;
    float TimelineClipEndTime = 0;
    int AmountToMove = 0, InitialAmountToMove = 0, InitialSourceValue = 0, InitialDestinationValue = 0;
    int NumParticles = 0, NumActiveParticles = 0, ValueIncrement = 0;
};

}  // namespace game
