/*
 * Counts a reward over from one number to another while particles carry it. SetValues loads the
 * amounts and subscribes to the particles, Activate launches them, and each arrival moves one
 * share until End unsubscribes. In a timeline, DuringClip does the launching, and OutsideClip
 * completes the transfer at once if time has passed the clip's end. SetValues must come first,
 * since with nothing to move DuringClip does nothing.
 */
#include "ui/hud/timeline_source_destination_particle_counter.h"

#include "ui/zx_audio_manager.h"

namespace game {

REGISTER(TimelineSourceDestinationParticleCounter)

void TimelineSourceDestinationParticleCounter::SetValues(int sourceValue, int destinationValue,
                                                         int valueFromSourceToDestination, int numParticles) {
    source_.Set(InitialSourceValue = sourceValue);
    destination_.Set(InitialDestinationValue = destinationValue);
    AmountToMove = InitialAmountToMove = valueFromSourceToDestination;
    // At least one particle, so the division below can't be by zero.
    NumActiveParticles = NumParticles = std::max(numParticles, 1);
    ValueIncrement = AmountToMove / NumParticles;
    if (ParticleAttractor) ParticleAttractor->most = ParticleAttractor->burst = NumParticles;
    Listen(true);
}

void TimelineSourceDestinationParticleCounter::Listen(bool on) {
    if (!ParticleAttractor) return;
    // Removing first keeps a repeated SetValues from subscribing twice, which would count each
    // arrival double.
    ParticleAttractor->arrived.RemoveAll(this);
    ParticleAttractor->all_arrived.RemoveAll(this);
    if (!on) return;
    using Self = TimelineSourceDestinationParticleCounter;
    ParticleAttractor->arrived.Add(this, &Self::HandleParticleAtDestination);
    ParticleAttractor->all_arrived.Add(this, &Self::HandleAllParticlesAtDestination);
}

void TimelineSourceDestinationParticleCounter::Activate() {
    if (std::exchange(Active, true)) return;
    if (ParticleAttractor) ParticleAttractor->FlyTo(Destination);
}

// The last particle also brings the remainder that couldn't be divided evenly.
void TimelineSourceDestinationParticleCounter::HandleParticleAtDestination(engine::Particle) {
    // Moving 10 with 4 particles brings 2, 2, 2 and then 4. Moving 3 with 5 brings nothing until
    // the last.
    const int brought = NumActiveParticles == 1 ? AmountToMove : std::min(ValueIncrement, AmountToMove);
    source_.Set(source_ - brought);
    destination_.Set(destination_ + brought);
    --NumActiveParticles;
    AmountToMove -= brought;
}

void TimelineSourceDestinationParticleCounter::End() {
    // Unsubscribes before Clear, so that clearing can't count as arrivals.
    Listen(false);
    if (ParticleAttractor) ParticleAttractor->Clear();
    Active = false;
}

void TimelineSourceDestinationParticleCounter::ForceComplete() {
    End();
    // Counts from the initial values, so neither particles that have already arrived nor repeated
    // calls change the result.
    source_.Set(InitialSourceValue - InitialAmountToMove);
    destination_.Set(InitialDestinationValue + InitialAmountToMove);
}

// ---- In a timeline ----

void TimelineSourceDestinationParticleCounter::Bind(engine::Director& director, const engine::TimelineClip& clip) {
    if (OwningDirector == &director) return;
    OwningDirector = &director;
    TimelineClipEndTime = float(clip.End());
}

void TimelineSourceDestinationParticleCounter::DuringClip(engine::Director& director, const engine::TimelineClip& clip,
                                                          float time) {
    Bind(director, clip);
    // Once everything has arrived, the amount is 0, which prevents a second launch and sound
    // within the clip.
    if (Active || AmountToMove == 0) return;
    Activate();
    ZXAudioManager::PlayOneShot(SoundEvent::ResultReward);
}

void TimelineSourceDestinationParticleCounter::OutsideClip(engine::Director& director,
                                                           const engine::TimelineClip& clip) {
    Bind(director, clip);
    CheckForTimelineJump();
}

void TimelineSourceDestinationParticleCounter::CheckForTimelineJump() {
    if (GetObject()->ActiveInHierarchy() && OwningDirector && OwningDirector->Time() > TimelineClipEndTime)
        ForceComplete();
}

}  // namespace game
