/*
 * Plays sounds by event: it picks a source, sets it up, and looks after its fades, its volume and
 * the muting of groups. Initialise() must finish first, since it loads the tables and fills a
 * fixed pool of sources for each channel. PlayInternal() looks up the event and takes a source
 * from GetAudioSource(); later calls find that source again through SourcesOf(). A fade is a
 * routine whose last step is EndFade(), Stop() or Pause(). LeftOff links the Stop() of a loop with
 * a later Play() of the same family.
 */
#include "ui/audio/audio_manager.h"

#include <algorithm>

#include "engine/audio/sound_clip.h"
#include "engine/base/contains.h"
#include "engine/base/log.h"
#include "engine/data/formats.h"
#include "engine/platform/device.h"
#include "engine/platform/preferences.h"
#include "ui/audio/audio_source_wrapper.h"
#include "ui/audio/audio_table.h"

namespace game {

using engine::Routine;

constexpr float kMinFadeIn = 0.25f;  // seconds, for a loop that starts in its middle
constexpr const char* kLeftOff = "Music_LeftOff";

// Otherwise, a pause that began before a reload would never end.
static const bool reset = engine::Loop::OnReload([] { engine::Audio::SetPaused(false); });

// ---- Sources ----

void AudioPlayer::AudioSourceWrapper::EndFade() {
    Fade.Stop();
    FadingIn = FadingOut = false;
}

// If another piece of the same family is playing, Source.Play() has started in step with it, and the position must
// stay.
void AudioPlayer::AudioSourceWrapper::Play() {
    Source.Play();
    if (!Source.Loop() || Source.Position() > 0) return;
    const engine::SoundClip& clip = *Source.Clip();
    // LeftOff holds a share, so pieces of one family can differ in length: one left at 30 of 120
    // seconds stores 0.25, and a variant of 80 seconds then starts at 20.
    if (const float* share = Player.LeftOff.Find(clip.Family())) Source.SetPosition(*share * clip.Length());
}

// Also the last step of a fade-out. For a loop in use, it notes the position and gives back the
// hold that OnPlay() took on the clip.
void AudioPlayer::AudioSourceWrapper::Stop() {
    EndFade();
    if (Source.Loop() && !IsFree()) {
        if (const std::string& family = Source.Clip()->Family(); !family.empty())
            Player.LeftOff[family] = Source.Position() / Source.Clip()->Length();
        if (Clip) Clip->OnLoopEnd();
    }
    Paused = false;
    Source.Stop();
}

// Doesn't call OnLoopEnd(), so a paused loop keeps its hold on the clip. The volume comes back in
// ResumeInternal().
void AudioPlayer::AudioSourceWrapper::Pause() {
    EndFade();
    Paused = true;
    Source.SetVolume(0);
    Source.Pause();
}

// ---- Initialising ----

AudioPlayer::AudioPlayer(engine::Component& host) : host_(host) {
    for (int group = int(SoundGroup::Invalid) + 1; group < int(SoundGroup::Count); ++group) {
        Mixers.push_back({.GroupType = SoundGroup(group)});
        // A reload in the middle of a battle may have left the group muted, or with another pitch.
        Mixers.back().Reset();
    }
}

// Defined here because the header only declares AudioSourceWrapper, and the unique_ptrs in the
// pools need the full type to delete it.
AudioPlayer::~AudioPlayer() = default;

// The check and the pools read the table, so it is loaded first. Initialised is set last, because
// PlayInternal() and SourcesOf() take it as the sign that AudioDatabase and the pools are ready.
Routine AudioPlayer::Initialise() {
    if (Initialised) co_return;
    if (!AudioDatabase) AudioDatabase = host_.GetObject()->Add<AudioTable>();
    co_await AudioDatabase->LoadTableData();
    VerifyPersistentObjects();
    GenerateAudioSources();
    LoadGroupVolume(SoundGroup::Music);
    LoadGroupVolume(SoundGroup::SFX);
    if (const auto kept = engine::FromJson<decltype(LeftOff)>(engine::Preferences::GetText(kLeftOff), kLeftOff))
        LeftOff = *kept;
    if (!engine::Device().has_focus) OnApplicationFocus(false);  // the window has lost focus while the game was loading
    Initialised = true;
}

// Reports clips that persistent events share with events of certain screens: leaving such a screen would unload them.
void AudioPlayer::VerifyPersistentObjects() const {
    std::vector<std::string> unloadable;
    for (const auto& [ev, object] : AudioDatabase->AudioObjects)
        if (!object->Persistent) unloadable.insert(unloadable.end(), object->Paths.begin(), object->Paths.end());
    for (const auto& [ev, object] : AudioDatabase->AudioObjects)
        for (const std::string& path : object->Paths)
            if (object->Persistent && engine::Contains(unloadable, path))
                engine::LogError("Conflict between persistent and non persistent sounds: " + path);
}

void AudioPlayer::GenerateAudioSources() {
    for (int value = int(AudioChannel::Invalid) + 1; value < int(AudioChannel::Count); ++value) {
        const auto channel = AudioChannel(value);
        const AudioChannelDef* definition = AudioDatabase->GetChannelDefinition(channel);
        if (!definition) {
            engine::LogWarning("Chanel Definition null. Channel: " + std::string(engine::EnumName(channel)));
            continue;
        }
        // The unique_ptrs keep each source at one address while the pool grows; Fade() and
        // SourcesOf() hold plain pointers to them. With a Max of 0 the pool stays empty, and
        // GetAudioSource() returns null.
        Pool& pool = AudioSources[channel];
        for (int i = 0; i < definition->Max; ++i) pool.push_back(std::make_unique<AudioSourceWrapper>(*this));
    }
}

// ---- Playing ----

float AudioPlayer::PlayInternal(SoundEvent ev, bool looping, float fadeIn, AudioChannel channelOverride,
                                AudioOptions options) {
    AudioObject* ao = Initialised ? AudioDatabase->GetAudioObject(ev) : nullptr;
    return PlayInternal(ao, looping, fadeIn, channelOverride, options);
}

float AudioPlayer::PlayInternal(AudioObject* ao, bool looping, float fadeIn, AudioChannel channelOverride,
                                AudioOptions options) {
    if (!Initialised || !ao) return 0;
    AudioObject::AudioClipWrapper* clip = ao->GetClip();
    const AudioMixerData* mixer = FindMixer(ao->Group);
    // A sound sent to another channel plays there, but SourcesOf() searches the event's own
    // channel, so StopInternal() and the like don't reach it.
    const AudioChannel channel = channelOverride != AudioChannel::Invalid ? channelOverride : ao->Channel;
    const AudioChannelDef* definition = AudioDatabase->GetChannelDefinition(channel);
    if (!clip || !mixer || !definition) return 0;
    AudioSourceWrapper* source = GetAudioSource(*definition, *ao);
    if (!source) return 0;

    // Must come before the assignments below: if a loop is being replaced, Stop() still needs its
    // old clip and loop flag.
    source->Stop();
    source->Playing = ao;
    source->CurrentPriority = ao->Priority;
    // A table volume of 0.8 with an option of 0.5 gives 0.4. Volume keeps this product as the full
    // level to which fades and ResumeInternal() return.
    source->Volume = ao->GetVolume() * options.volume;
    source->Pitch = ao->GetPitch() * options.pitch;
    source->Clip = clip;
    clip->OnPlay(looping);
    engine::SoundSource& sound = source->Source;
    sound.SetClip(clip->Clip);
    sound.SetIgnoresGlobalPause(definition->IgnoreListenerPause);
    sound.SetGroup(mixer->GroupName());
    sound.SetLoop(looping);
    sound.SetPitch(source->Pitch);
    // Whether a loop starts in its middle is known only after Play(), so loops begin silent, and
    // the lines below choose between a fade and full volume at once.
    sound.SetVolume(looping || fadeIn > 0 ? 0 : source->Volume);
    source->Play();
    source->Number = ++Started;
    // A loop that continues at 40 seconds fades in for 0.25 seconds even if the caller asked for
    // 0; a request for 2 seconds stays 2.
    if (looping && sound.Position() > 0) fadeIn = std::max(fadeIn, kMinFadeIn);
    if (fadeIn > 0)
        FadeIn(*source, fadeIn);
    else
        sound.SetVolume(source->Volume);
    return clip->Clip->Length();
}

// Returns null if the sound has to be skipped. The behaviour matters only when no source is free,
// and the event's own setting goes before the channel's.
AudioPlayer::AudioSourceWrapper* AudioPlayer::GetAudioSource(const AudioChannelDef& channelDef, const AudioObject& ao) {
    Pool* pool = AudioSources.Find(channelDef.Type);
    if (!pool || pool->empty()) return nullptr;
    for (const auto& source : *pool)
        if (source->IsFree()) return source.get();

    switch (ao.BehaviourOverride != AudioBehaviour::Invalid ? ao.BehaviourOverride : channelDef.Behaviour) {
        case AudioBehaviour::Overwrite:  // replaces the oldest sound
            return std::ranges::min_element(*pool, {}, [](const auto& source) { return source->Number; })->get();
        // Equal priorities don't replace each other. The first match in pool order is taken: with
        // 5, 3 and 1 playing, a new sound of priority 4 replaces the 3.
        case AudioBehaviour::IgnoreUnlessPriorityHigher:
            for (const auto& source : *pool)
                if (source->CurrentPriority < ao.Priority) return source.get();
            return nullptr;
        default:
            return nullptr;
    }
}

// ---- Sounds that are playing ----

AudioPlayer::Sources AudioPlayer::SourcesOf(SoundEvent ev) const {
    Sources sources;
    const AudioObject* ao = Initialised ? AudioDatabase->GetAudioObject(ev) : nullptr;
    const Pool* pool = ao ? AudioSources.Find(ao->Channel) : nullptr;
    if (!pool) return sources;
    for (const auto& source : *pool)
        if (source->Playing == ao && !source->IsFree()) sources.push_back(source.get());
    return sources;
}

void AudioPlayer::StopInternal(SoundEvent ev, float fadeTime) {
    for (AudioSourceWrapper* source : SourcesOf(ev))
        if (!source->Paused) FadeOut(*source, fadeTime, &AudioSourceWrapper::Stop);
}

// Takes over a fade that StopInternal() began: FadeOut() drops the old routine along with its
// ending, so the sound ends up paused, not stopped.
void AudioPlayer::PauseInternal(SoundEvent ev, float fadeTime) {
    for (AudioSourceWrapper* source : SourcesOf(ev))
        if (!source->Paused) FadeOut(*source, fadeTime, &AudioSourceWrapper::Pause);
}

void AudioPlayer::ResumeInternal(SoundEvent ev, float fadeTime) {
    for (AudioSourceWrapper* source : SourcesOf(ev)) {
        if (!source->Paused && !source->FadingOut) continue;
        // The fade-out must end first, or its last step would still stop or pause the sound.
        source->EndFade();
        source->Paused = false;
        source->Source.SetVolume(fadeTime > 0 ? 0 : source->Volume);
        source->Source.Resume();
        if (fadeTime > 0) FadeIn(*source, fadeTime);
    }
}

void AudioPlayer::EndPaused(SoundEvent ev) {
    for (AudioSourceWrapper* source : SourcesOf(ev))
        if (source->Paused) source->Stop();
}

// Starts from Volume, not from the current level, so calls don't add up: 0.5 twice still gives
// half.
void AudioPlayer::SetVolumeInternal(SoundEvent ev, float v) {
    for (AudioSourceWrapper* source : SourcesOf(ev))
        if (!source->Paused) source->Source.SetVolume(source->Volume * v);
}

void AudioPlayer::SetPitchInternal(SoundEvent ev, float p) {
    for (AudioSourceWrapper* source : SourcesOf(ev))
        if (!source->Paused) source->Source.SetPitch(source->Pitch * p);
}

float AudioPlayer::GetRemainingDurationInternal(SoundEvent ev) const {
    for (const AudioSourceWrapper* source : SourcesOf(ev))
        if (!source->Paused) return source->Source.Clip()->Length() - source->Source.Position();
    return 0;
}

void AudioPlayer::StopAllInternal() {
    for (const auto& [channel, pool] : AudioSources)
        for (const auto& source : pool) source->Stop();
}

void AudioPlayer::PauseListener(bool pause) {
    engine::Audio::SetPaused(pause);
}

// ---- Fades ----

void AudioPlayer::FadeIn(AudioSourceWrapper& source, float seconds) {
    // The caller must have ended any earlier fade and set the starting volume. PlayInternal() ends
    // it through Stop(), ResumeInternal() through EndFade().
    source.FadingIn = true;
    source.Fade = host_.Start(Fade(&source, source.Volume, seconds, &AudioSourceWrapper::EndFade));
}

void AudioPlayer::FadeOut(AudioSourceWrapper& source, float seconds, void (AudioSourceWrapper::*end)()) {
    source.EndFade();
    // Without a fade time, the ending runs inside this call.
    if (seconds <= 0) return (source.*end)();
    source.FadingOut = true;
    source.Fade = host_.Start(Fade(&source, 0, seconds, end));
}

// Runs in real time, also while the game is paused. Takes `seconds`, whatever the volume was at the beginning.
Routine AudioPlayer::Fade(AudioSourceWrapper* source, float volume, float seconds, void (AudioSourceWrapper::*end)()) {
    const double due = engine::Clock::RealNow() + seconds;
    for (double last = engine::Clock::RealNow(); last < due;) {
        co_await engine::EndOfFrame();
        const double now = engine::Clock::RealNow();
        const float distance = source->Source.Volume() - volume;
        // Each frame covers the share of the remaining distance that matches its share of the
        // remaining time. From 1 to 0 in 1 second: at 0.25 seconds, 1 * 0.75 / 1 = 0.75; at 0.5
        // seconds, 0.75 * 0.5 / 0.75 = 0.5. The loop condition keeps the divisor above zero, and
        // the first frame at or past the end sets the exact target.
        source->Source.SetVolume(now < due ? volume + distance * float((due - now) / (due - last)) : volume);
        last = now;
    }
    (source->*end)();
}

// ---- Groups ----

AudioMixerData* AudioPlayer::FindMixer(SoundGroup group) {
    const auto mixer = std::ranges::find(Mixers, group, &AudioMixerData::GroupType);
    return mixer == Mixers.end() ? nullptr : &*mixer;
}

void AudioPlayer::LoadGroupVolume(SoundGroup group) {
    // SetVolume() also saves, so a stored 3, which GetSavedVolume() clamps, is written back as 1.
    if (AudioMixerData* mixer = FindMixer(group)) mixer->SetVolume(mixer->GetSavedVolume());
}

void AudioPlayer::SetGroupVolumeInternal(SoundGroup group, float v) {
    if (AudioMixerData* mixer = FindMixer(group)) mixer->SetVolume(v);
}

void AudioPlayer::SetGroupPitchInternal(SoundGroup group, float p) {
    if (AudioMixerData* mixer = FindMixer(group)) mixer->SetPitch(p);
}

float AudioPlayer::GetGroupVolumeInternal(SoundGroup group) {
    const AudioMixerData* mixer = FindMixer(group);
    // Reads the saved setting, not the current decibels, so a muted group still reports the
    // player's volume.
    return mixer ? mixer->GetSavedVolume() : 0;
}

bool AudioPlayer::MuteInternal(SoundGroup group, bool mute) {
    AudioMixerData* mixer = FindMixer(group);
    return mixer && (mute ? mixer->Mute() : mixer->Unmute());
}

// Groups that were muted before stay muted.
void AudioPlayer::OnApplicationFocus(bool focus) {
    if (!focus) {
        // The |= matters if focus is lost twice in a row, as when Initialise() repeats a call that
        // came during loading. The second Mute() returns false, and a plain assignment would
        // forget that the group must be unmuted.
        UnMuteAfterFocusMusic |= MuteInternal(SoundGroup::Music, true);
        UnMuteAfterFocusSFX |= MuteInternal(SoundGroup::SFX, true);
        return;
    }
    if (std::exchange(UnMuteAfterFocusMusic, false)) MuteInternal(SoundGroup::Music, false);
    if (std::exchange(UnMuteAfterFocusSFX, false)) MuteInternal(SoundGroup::SFX, false);
}

void AudioPlayer::OnApplicationQuit() {
    if (!Initialised) return;  // LeftOff hasn't been loaded yet, so saving it would erase the stored one
    StopAllInternal();         // also updates LeftOff for loops that are still playing
    engine::Preferences::SetText(kLeftOff, engine::ToJson(LeftOff));
}

}  // namespace game
