/*
 * Plays a chest's sounds, shakes the stage it stands on and records how far its animation has
 * come. Clips can call the methods of Chest directly, and ChestAnimationEvents calls the same
 * three report methods when the animator leaves a state. Both routes only set a flag to true, so a
 * second report of the same step changes nothing.
 */
#include "rewards/chests/chest.h"

#include "engine/anim/stage.h"
#include "ui/zx_audio_manager.h"

namespace game {

REGISTER(Chest)
REGISTER(ChestAnimationEvents)
REGISTER(ChestSound)

namespace {

// The three starter chests share one sound. A value outside the enum gives Invalid.
SoundEvent OpeningSound(ChestType type) {
    switch (type) {
        case ChestType::Common:
            return SoundEvent::ChestOpenCommon;
        case ChestType::Uncommon:
            return SoundEvent::ChestOpenUncommon;
        case ChestType::Rare:
            return SoundEvent::ChestOpenRare;
        case ChestType::StarterFire:
        case ChestType::StarterWater:
        case ChestType::StarterEarth:
            return SoundEvent::ChestOpenElemental;
        case ChestType::Xmas:
            return SoundEvent::ChestOpenXmas;
        case ChestType::Founder:
            return SoundEvent::ChestOpenFounder;
        case ChestType::Halloween:
            return SoundEvent::ChestOpenHwn;
    }
    return SoundEvent::Invalid;
}

}  // namespace

void Chest::PlayDropAudio() {
    ZXAudioManager::PlayOneShot(SoundEvent::ChestDrop);
}
void Chest::PlayOpenAudio() {
    // Inside the class, ChestType is the field, which hides the enum of that name.
    ZXAudioManager::PlayOneShot(OpeningSound(ChestType));
}
void Chest::PlayChestIdleAudio() {
    ZXAudioManager::PlayOneShot(SoundEvent::ChestIdle);
}

void Chest::Shake(float amount) {
    if (auto* stage = GetObject()->GetInParents<engine::Stage>()) stage->Shake(amount);
}

void ChestAnimationEvents::OnStateExit(engine::Animator& animator) {
    Chest* chest = GetObject()->GetInParents<Chest>();
    if (!chest) return;
    if (animator.IsIn("chest_drop_01")) chest->OnDropped();
    if (animator.IsIn("chest_open_01_end")) chest->OnOpened();
    if (animator.IsIn("chest_exit_01")) chest->OnExited();
}

void ChestSound::PlayChestSound() {
    // A ChestContainer that isn't set counts as hidden, so nothing is played.
    if (ChestContainer && ChestContainer->ActiveInHierarchy()) PlaySound();
}

}  // namespace game
