#pragma once
// Plays the game's sounds by event. The tables set the clips, the volume and the channel of each event. A channel plays
// a limited number of sounds at a time. Nothing here fails: a sound that can't be played is skipped.
//
// Screens use ZXAudioManager (zx_audio_manager.h), which also controls the music.

#include <memory>
#include <vector>

#include "content/types/sound_event.h"
#include "core/base/listeners.h"
#include "engine/base/ordered_map.h"
#include "ui/audio/audio_mixer_data.h"

namespace game {

class AudioObject;
class AudioTable;
struct AudioChannelDef;

// Factors for the volume and pitch from the table, for one call: PlayOneShot(SoundEvent::CollectOrb, {.pitch = 1.2f})
struct AudioOptions {
    float volume = 1;
    float pitch = 1;  // 2 is an octave higher
};

// The part of AudioManager that doesn't depend on its template arguments.
class AudioPlayer {
public:
    struct AudioSourceWrapper;
    using Pool = std::vector<std::unique_ptr<AudioSourceWrapper>>;

    explicit AudioPlayer(engine::Component& host);
    ~AudioPlayer();

    bool Initialised = false;
    std::vector<AudioMixerData> Mixers;                   // one per group; a scene can list fewer
    engine::Ref<AudioTable> AudioDatabase;                // null before Initialise()
    engine::OrderedMap<AudioChannel, Pool> AudioSources;  // created in Initialise()
    // Where the loop of each SoundClip::Family() was last stopped, as a share of its length. Saved when the game ends.
    engine::OrderedMap<std::string, float> LeftOff;

    engine::Routine Initialise();

    // Return the length of the clip in seconds, or 0 if nothing is played.
    float PlayInternal(SoundEvent ev, bool looping, float fadeIn, AudioChannel channelOverride,
                       AudioOptions options = {});
    float PlayInternal(AudioObject* ao, bool looping, float fadeIn, AudioChannel channelOverride,
                       AudioOptions options = {});

    void StopInternal(SoundEvent ev, float fadeTime);  // leaves paused sounds alone
    void PauseInternal(SoundEvent ev, float fadeTime);
    void ResumeInternal(SoundEvent ev, float fadeTime);  // also brings back sounds that are fading out
    void EndPaused(SoundEvent ev);                       // stops sounds that are paused
    void SetVolumeInternal(SoundEvent ev, float v);
    void SetPitchInternal(SoundEvent ev, float p);
    float GetRemainingDurationInternal(SoundEvent ev) const;

    AudioMixerData* FindMixer(SoundGroup group);
    void SetGroupVolumeInternal(SoundGroup group, float v);
    void SetGroupPitchInternal(SoundGroup group, float p);
    float GetGroupVolumeInternal(SoundGroup group);
    bool MuteInternal(SoundGroup group, bool mute);

    virtual void StopAllInternal();  // without a fade

    int Started = 0;  // number of sounds started so far

protected:
    static void PauseListener(bool pause);
    void OnApplicationFocus(bool focus);  // mutes the game while it is in the background
    void OnApplicationQuit();

private:
    using Sources = std::vector<AudioSourceWrapper*>;

    void VerifyPersistentObjects() const;
    void GenerateAudioSources();
    void LoadGroupVolume(SoundGroup group);

    AudioSourceWrapper* GetAudioSource(const AudioChannelDef& channelDef, const AudioObject& ao);
    Sources SourcesOf(SoundEvent ev) const;  // all sources of the event's own channel that play it or have paused it
    // Fades take the given time, even if they interrupt another fade.
    void FadeIn(AudioSourceWrapper& source, float seconds);
    void FadeOut(AudioSourceWrapper& source, float seconds, void (AudioSourceWrapper::*end)());
    engine::Routine Fade(AudioSourceWrapper* source, float volume, float seconds, void (AudioSourceWrapper::*end)());

    engine::Component& host_;
    bool UnMuteAfterFocusMusic = false, UnMuteAfterFocusSFX = false;
};

// The game's audio manager. While none exists, its static functions do nothing, except for PauseAllSound() and
// ResumeAllSound().
template <class T, class... Handlers>
class AudioManager : public ListenerHandlerSingleton<T, Handlers...>, public AudioPlayer {
public:
    AudioManager() : AudioPlayer(static_cast<engine::Component&>(*this)) {}

    // Fade times are in seconds. AudioChannel::Invalid stands for the event's own channel.
    static float PlayOneShot(SoundEvent ev, float fadeTime = 0, AudioChannel channelOverride = AudioChannel::Invalid) {
        return Player() ? Player()->PlayInternal(ev, false, fadeTime, channelOverride) : 0;
    }
    static float PlayOneShot(SoundEvent ev, AudioOptions options) {
        return Player() ? Player()->PlayInternal(ev, false, 0, AudioChannel::Invalid, options) : 0;
    }
    static float PlayOneShot(AudioObject* ao, float fadeTime = 0,
                             AudioChannel channelOverride = AudioChannel::Invalid) {
        return Player() ? Player()->PlayInternal(ao, false, fadeTime, channelOverride) : 0;
    }
    // PlayLooping() continues where this piece, or another of its family, was last stopped.
    static void PlayLooping(SoundEvent ev, float fadeTime = 0) {
        if (Player()) Player()->PlayInternal(ev, true, fadeTime, AudioChannel::Invalid);
    }
    static void Stop(SoundEvent ev, float fadeTime = 0) {
        if (Player()) Player()->StopInternal(ev, fadeTime);
    }
    static void Pause(SoundEvent ev, float fadeTime = 0) {
        if (Player()) Player()->PauseInternal(ev, fadeTime);
    }
    static void Resume(SoundEvent ev, float fadeTime = 0) {
        if (Player()) Player()->ResumeInternal(ev, fadeTime);
    }
    // Change the event's sounds that are playing now, relative to the volume and pitch with which they started.
    static void SetVolume(SoundEvent ev, float v) {
        if (Player()) Player()->SetVolumeInternal(ev, v);
    }
    static void SetPitch(SoundEvent ev, float p) {
        if (Player()) Player()->SetPitchInternal(ev, p);
    }
    static float GetRemainingDuration(SoundEvent ev) {
        return Player() ? Player()->GetRemainingDurationInternal(ev) : 0;
    }

    // The volume is the player's setting, from 0 to 1, and is saved. The pitch isn't.
    static void SetGroupVolume(SoundGroup group, float v) {
        if (Player()) Player()->SetGroupVolumeInternal(group, v);
    }
    static float GetGroupVolume(SoundGroup group) { return Player() ? Player()->GetGroupVolumeInternal(group) : 0; }
    static void SetGroupPitch(SoundGroup group, float p) {
        if (Player()) Player()->SetGroupPitchInternal(group, p);
    }
    // Return whether anything changed.
    static bool MuteGroup(SoundGroup group) { return Player() && Player()->MuteInternal(group, true); }
    static bool UnmuteGroup(SoundGroup group) { return Player() && Player()->MuteInternal(group, false); }

    // A pause affects all sounds except those of channels with IgnoreListenerPause.
    static void PauseAllSound() { PauseListener(true); }
    static void ResumeAllSound() { PauseListener(false); }
    static void StopAllSound() {
        if (Player()) Player()->StopAllInternal();
    }

private:
    static AudioPlayer* Player() { return MonoSingleton<T>::IsNull() ? nullptr : MonoSingleton<T>::Instance(); }
    void OnFocus(bool focus) override { OnApplicationFocus(focus); }
    void OnQuit() override { OnApplicationQuit(); }
};

}  // namespace game
