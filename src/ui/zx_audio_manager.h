#pragma once
// Plays the sounds of the game by the event that they belong to.

#include "core/base/singleton.h"
#include "engine/base/not_built.h"
#include "ui/sound_event.h"

namespace game {

class ZXAudioManager final : public MonoSingleton<ZXAudioManager> {
public:
    engine::Routine Initialise() { co_return; }

    static void PlayLooping(SoundEvent ev, float fadeTime = 0) { NOT_BUILT("the table of sounds"); }
    static void Stop(SoundEvent ev, float fadeTime = 0) {}
    // Gives the length of the sound in seconds; 0 when nothing plays.
    static float PlayOneShot(SoundEvent ev, float fadeTime = 0) {
        NOT_BUILT("the table of sounds");
        return 0;
    }

    DESCRIBE(ZXAudioManager)
};

}  // namespace game
