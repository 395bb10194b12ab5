#include "ui/audio/sound_components.h"

#include "map/map_manager.h"
#include "ui/zx_audio_manager.h"

namespace game {

REGISTER(AudioPlayOneShot)
REGISTER(AudioListener)
SYSTEM(AudioListenerSingleton)
REGISTER(AudioPlayMapSound)

void AudioPlayOneShot::PlaySound() {
    ZXAudioManager::PlayOneShot(engine::ParseEnum(EnumName, SoundEvent::Invalid));
}

void AudioListenerSingleton::Awake() {
    Listener = GetObject()->Get<AudioListener>();
    if (!Listener) Listener = GetObject()->Add<AudioListener>();
}

void AudioPlayMapSound::OnListenerAwake() {
    if (!MapManager::IsNull())
        MapManager::Instance()->SubchapterExitEvent.Add(this, &AudioPlayMapSound::HandleCavernLostFocus);
}

}  // namespace game
