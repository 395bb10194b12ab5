/*
 * Plays an event by its name, where an unknown name counts as Invalid, and makes sure that the
 * listener's object has an AudioListener.
 */
#include "ui/audio/sound_components.h"

#include "ui/zx_audio_manager.h"

namespace game {

REGISTER(AudioPlayOneShot)
REGISTER(AudioListener)
SYSTEM(AudioListenerSingleton)

void AudioPlayOneShot::PlaySound() {
    ZXAudioManager::PlayOneShot(engine::ParseEnum(EnumName, SoundEvent::Invalid));
}

void AudioListenerSingleton::Awake() {
    Listener = GetObject()->Get<AudioListener>();
    if (!Listener) Listener = GetObject()->Add<AudioListener>();
}

}  // namespace game
