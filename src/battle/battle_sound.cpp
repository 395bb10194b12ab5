/*
 * Forwards battle sounds to ZXAudioManager as one-shots, if it exists.
 */
#include "battle/battle_sound.h"

#include "ui/zx_audio_manager.h"

namespace game {

void PlayBattleSound(SoundEvent sound) {
    if (!ZXAudioManager::IsNull()) ZXAudioManager::PlayOneShot(sound);
}

}  // namespace game
