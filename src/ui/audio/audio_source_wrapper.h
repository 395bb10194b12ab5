#pragma once
// One of the sources of a channel, and what it plays at the moment.
//
// A loop that is stopped is heard again from there on: of a piece of music people know the beginning soon enough.

#include "engine/audio/audio.h"
#include "engine/core/task.h"
#include "ui/audio/audio_manager.h"
#include "ui/audio/audio_object.h"

namespace game {

struct AudioPlayer::AudioSourceWrapper {
    explicit AudioSourceWrapper(AudioPlayer& player) : Player(player) {}

    AudioPlayer& Player;
    engine::SoundSource Source;
    const AudioObject* Playing = nullptr;  // or played last
    engine::Ref<AudioObject::AudioClipWrapper> Clip;
    float CurrentPriority = 0;
    int Number = 0;               // of what it plays, among all sounds since the beginning
    float Volume = 1, Pitch = 1;  // drawn for what it plays; fades lead to them
    bool FadingOut = false, FadingIn = false, Paused = false;
    engine::TaskHandle Fade;  // a new one ends the one before

    bool IsFree() const { return !Source.IsPlaying() && !Paused; }
    void EndFade();
    void Play();
    void Stop();
    void Pause();
};

}  // namespace game
