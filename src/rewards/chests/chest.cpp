#include "rewards/chests/chest.h"

#include "engine/anim/stage.h"
#include "ui/zx_audio_manager.h"

namespace game {

REGISTER(Chest)
REGISTER(ChestAnimationEvents)
REGISTER(ChestSound)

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
    if (ChestContainer && ChestContainer->ActiveInHierarchy()) PlaySound();
}

}  // namespace game
