#pragma once
// Plays the game's sounds by event. The tables say which clip is heard, how loud, and on which channel; each channel
// plays a few sounds at a time. Nothing here fails: what can't be played isn't heard.
//
// Screens use ZXAudioManager (zx_audio_manager.h), which knows the music of the game, too.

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

// What one call changes of what the table says: PlayOneShot(SoundEvent::CollectOrb, {.pitch = 1.2f})
struct AudioManner {
    float volume = 1;
    float pitch = 1;  // 2 is an octave higher
};

// What the manager does, whatever its class.
class AudioPlayer {
public:
    struct AudioSourceWrapper;
    using Pool = std::vector<std::unique_ptr<AudioSourceWrapper>>;

    explicit AudioPlayer(engine::Component& host);
    ~AudioPlayer();

    bool Initialised = false;
    std::vector<AudioMixerData> Mixers;     // of the groups that can be heard; a scene that names none gets all
    engine::Ref<AudioTable> AudioDatabase;  // null before it is initialised
    engine::OrderedMap<AudioChannel, Pool> AudioSources;  // made once
    // Loops by family: where they were stopped, as a share. Kept from one start to the next.
    engine::OrderedMap<std::string, float> LeftOff;

    engine::Routine Initialise();

    // Give the length of the clip in seconds; 0 when nothing plays.
    float PlayInternal(SoundEvent ev, bool looping, float fadeIn, AudioChannel channelOverride,
                       AudioManner manner = {});
    float PlayInternal(AudioObject* ao, bool looping, float fadeIn, AudioChannel channelOverride,
                       AudioManner manner = {});

    void StopInternal(SoundEvent ev, float fadeTime);  // not what is paused
    void PauseInternal(SoundEvent ev, float fadeTime);
    void ResumeInternal(SoundEvent ev, float fadeTime);  // also what fades out
    void EndPaused(SoundEvent ev);                       // what will never be resumed
    void SetVolumeInternal(SoundEvent ev, float v);
    void SetPitchInternal(SoundEvent ev, float p);
    float GetRemainingDurationInternal(SoundEvent ev) const;

    AudioMixerData* FindMixer(SoundGroup group);
    void SetGroupVolumeInternal(SoundGroup group, float v);
    void SetGroupPitchInternal(SoundGroup group, float p);
    float GetGroupVolumeInternal(SoundGroup group);
    bool MuteInternal(SoundGroup group, bool mute);

    virtual void StopAllInternal();  // at once

    int Started = 0;  // sounds, since the beginning

protected:
    static void PauseListener(bool pause);
    void OnApplicationFocus(bool focus);  // a game in the background is mute
    void OnApplicationQuit();

private:
    using Sources = std::vector<AudioSourceWrapper*>;

    void VerifyPersistentObjects() const;
    void GenerateAudioSources();
    void LoadGroupVolume(SoundGroup group);

    AudioSourceWrapper* GetAudioSource(const AudioChannelDef& channelDef, const AudioObject& ao);
    Sources SourcesOf(SoundEvent ev) const;  // in its channel, whatever they do with its clip
    // They end in time, also when they begin in the middle of another.
    void FadeIn(AudioSourceWrapper& source, float seconds);
    void FadeOut(AudioSourceWrapper& source, float seconds, void (AudioSourceWrapper::*end)());
    engine::Routine Fade(AudioSourceWrapper* source, float volume, float seconds, void (AudioSourceWrapper::*end)());

    engine::Component& host_;
    bool UnMuteAfterFocusMusic = false, UnMuteAfterFocusSFX = false;
};

// The one of the game, for whoever wants to hear something. Without it nothing happens.
template <class T, class... Handlers>
class AudioManager : public ListenerHandlerSingleton<T, Handlers...>, public AudioPlayer {
public:
    AudioManager() : AudioPlayer(static_cast<engine::Component&>(*this)) {}

    // Fade times are in seconds. Invalid: the event's own channel.
    static float PlayOneShot(SoundEvent ev, float fadeTime = 0, AudioChannel channelOverride = AudioChannel::Invalid) {
        return Player() ? Player()->PlayInternal(ev, false, fadeTime, channelOverride) : 0;
    }
    static float PlayOneShot(SoundEvent ev, AudioManner manner) {
        return Player() ? Player()->PlayInternal(ev, false, 0, AudioChannel::Invalid, manner) : 0;
    }
    static float PlayOneShot(AudioObject* ao, float fadeTime = 0,
                             AudioChannel channelOverride = AudioChannel::Invalid) {
        return Player() ? Player()->PlayInternal(ao, false, fadeTime, channelOverride) : 0;
    }
    // Goes on where it was stopped, or another piece with the same bars.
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
    // Of what plays of the event at this moment, as factors of what was drawn for it.
    static void SetVolume(SoundEvent ev, float v) {
        if (Player()) Player()->SetVolumeInternal(ev, v);
    }
    static void SetPitch(SoundEvent ev, float p) {
        if (Player()) Player()->SetPitchInternal(ev, p);
    }
    static float GetRemainingDuration(SoundEvent ev) {
        return Player() ? Player()->GetRemainingDurationInternal(ev) : 0;
    }

    // What the player sets: 0 to 1, kept for the next time.
    static void SetGroupVolume(SoundGroup group, float v) {
        if (Player()) Player()->SetGroupVolumeInternal(group, v);
    }
    static float GetGroupVolume(SoundGroup group) { return Player() ? Player()->GetGroupVolumeInternal(group) : 0; }
    static void SetGroupPitch(SoundGroup group, float p) {
        if (Player()) Player()->SetGroupPitchInternal(group, p);
    }
    // Whether they changed anything.
    static bool MuteGroup(SoundGroup group) { return Player() && Player()->MuteInternal(group, true); }
    static bool UnmuteGroup(SoundGroup group) { return Player() && Player()->MuteInternal(group, false); }

    // All sounds but those of channels that ignore it.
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
