#pragma once
// One of the sources of a channel, and what it plays at the moment.

#include "engine/audio/audio.h"
#include "engine/core/task.h"
#include "ui/audio/audio_manager.h"

namespace game {

struct AudioPlayer::AudioSourceWrapper {
    engine::SoundSource Source;
    const AudioObject* Playing = nullptr;  // or played last
    float CurrentPriority = 0;
    float Volume = 1, Pitch = 1;  // drawn for what it plays; fades lead to them
    bool FadingOut = false, FadingIn = false, Paused = false;
    engine::TaskHandle Fade;  // a new one ends the one before

    bool IsFree() const { return !Source.IsPlaying() && !Paused; }
    void EndFade();
    void Stop();
    void Pause();
};

}  // namespace game
