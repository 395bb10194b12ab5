#pragma once
// One of the sources of a channel, with the sound that it plays.
//
// When a piece of music is played again, it continues where it was stopped. Otherwise, players would mostly hear the
// beginning of each piece.

#include "engine/audio/audio.h"
#include "engine/core/task.h"
#include "ui/audio/audio_manager.h"
#include "ui/audio/audio_object.h"

namespace game {

struct AudioPlayer::AudioSourceWrapper {
    explicit AudioSourceWrapper(AudioPlayer& player) : Player(player) {}

    AudioPlayer& Player;
    engine::SoundSource Source;
    const AudioObject* Playing = nullptr;  // the current sound, or the last one
    engine::Ref<AudioObject::AudioClipWrapper> Clip;
    float CurrentPriority = 0;
    int Number = 0;               // AudioPlayer::Started when the sound began: the lowest number is the oldest
    float Volume = 1, Pitch = 1;  // drawn for the current sound; a fade-in ends at Volume
    bool FadingOut = false, FadingIn = false, Paused = false;
    engine::TaskHandle Fade;  // must be stopped before another one starts

    bool IsFree() const { return !Source.IsPlaying() && !Paused; }
    void EndFade();
    void Play();
    void Stop();
    void Pause();
};

}  // namespace game
