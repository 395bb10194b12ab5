/*
 * Fires the animators of a zone once: the first reveal sets a flag that makes later reveals do
 * nothing until a reset clears it. Revealing leaves the particle systems alone; they have their
 * own calls.
 */
#include "map/fx/map_progression_zone.h"

namespace game {

REGISTER(MapProgressionZone)

void MapProgressionZone::Reveal() {
    // The exchange returns the old flag, so a second call ends here and the triggers don't fire
    // twice.
    if (std::exchange(IsUnlocked, true)) return;
    PlayAnimators();
}

void MapProgressionZone::Reset() {
    ResetAnimators();
    IsUnlocked = false;
}

void MapProgressionZone::PlayAnimator(int index) {
    if (index >= 0 && index < int(ZoneAnimators.size()) && ZoneAnimators[size_t(index)])
        ZoneAnimators[size_t(index)]->Trigger("Play");
}
void MapProgressionZone::PlayAnimators() {
    for (int i = 0; i < int(ZoneAnimators.size()); ++i) PlayAnimator(i);
}
void MapProgressionZone::ResetAnimators() {
    for (const auto& animator : ZoneAnimators)
        if (animator) animator->Trigger("Reset");
}

void MapProgressionZone::PlayParticleSystem(int index) {
    if (index >= 0 && index < int(ZonePFX.size()) && ZonePFX[size_t(index)]) ZonePFX[size_t(index)]->Play();
}
void MapProgressionZone::PlayParticleSystems() {
    for (int i = 0; i < int(ZonePFX.size()); ++i) PlayParticleSystem(i);
}

}  // namespace game
