#include "engine/audio/audio.h"

#include <SDL.h>

#include <algorithm>
#include <chrono>
#include <cmath>
#include <cstdlib>
#include <map>
#include <mutex>
#include <vector>

#include "engine/base/log.h"

namespace engine {
namespace {

struct GroupSettings {
    float decibels = 0;
    float pitch = 1;
    float Loudness() const { return decibels <= -80 ? 0 : std::pow(10.0f, decibels / 20); }
};
using Group = std::pair<const std::string, GroupSettings>;

// The loudspeakers ask for sound on a thread of their own: all that follows, and every voice, is used under this lock.
std::mutex mixing;
std::map<std::string, GroupSettings> groups;
std::vector<std::shared_ptr<SoundVoice>> voices;
bool all_paused = false;

SDL_AudioDeviceID device = 0;

Group* FindGroup(const std::string& name) {
    return &*groups.try_emplace(name).first;
}

}  // namespace

struct SoundVoice {
    std::shared_ptr<SoundClip> clip;
    std::shared_future<Samples> data;  // none without loudspeakers
    double position = 0;               // seconds
    bool playing = false, paused = false, loop = false, ignores_global_pause = false;
    bool owned = true;  // by a source; others leave when they fall silent
    float volume = 1, pitch = 1;
    Group* group = FindGroup("");
    float heard = 0;  // how loud it last was: loudness glides, since a jump is heard as a click

    bool Runs() const { return playing && !paused && (!all_paused || ignores_global_pause); }
    double Speed() const { return double(pitch) * group->second.pitch; }

    void Move(double seconds) {
        position += seconds * Speed();
        const double length = clip->Length();
        if (position < length) return;
        position = loop ? std::fmod(position, length) : 0;
        if (!loop) playing = false, heard = 0;
    }

    // Adds the next `count` frames to what is heard, and moves on.
    void AddTo(SoundFrame* out, int count) {
        const bool audible = data.valid();  // a voice from before the device was opened runs on unheard
        if (audible && data.wait_for(std::chrono::seconds(0)) != std::future_status::ready) return;
        const float target = Runs() ? volume * group->second.Loudness() : 0;
        const bool moves = Runs() || heard > 0;
        if (audible && (target > 0 || heard > 0)) AddSamples(data.get(), out, count, target);
        heard = target;
        if (moves) Move(double(count) / kSampleRate);
    }

    void AddSamples(const Samples& samples, SoundFrame* out, int count, float target) const {
        double at = position * kSampleRate;
        for (int i = 0; i < count; ++i, at += Speed()) {
            const auto index = size_t(at);
            if (!loop && index + 1 >= samples.size()) return;
            const SoundFrame now = samples[index % samples.size()], next = samples[(index + 1) % samples.size()];
            const float between = float(at - double(index));
            const float loudness = heard + (target - heard) * float(i) / float(count);
            out[i].left += loudness * (now.left + (next.left - now.left) * between);
            out[i].right += loudness * (now.right + (next.right - now.right) * between);
        }
    }

    // Goes on for the moment that it needs to fall silent, while its source is free for something else.
    void FadeAway() {
        if (heard <= 0) return;
        auto rest = std::make_shared<SoundVoice>(*this);
        rest->owned = false;
        rest->paused = true;
        voices.push_back(rest);
        heard = 0;
    }
};

namespace {

std::shared_future<Samples> DataOf(SoundClip& clip) {
    return device ? clip.Data() : std::shared_future<Samples>();
}

void RemoveSilent() {
    std::erase_if(voices, [](const auto& voice) {
        const bool over = !voice->playing || (voice->paused && voice->heard <= 0);
        return !voice->owned && over;
    });
}

void Mix(void*, Uint8* bytes, int size) {
    constexpr int block = 256;  // frames in which loudness glides from one value to the next
    auto* out = reinterpret_cast<SoundFrame*>(bytes);
    const int count = size / int(sizeof(SoundFrame));
    std::fill(out, out + count, SoundFrame{});

    std::lock_guard lock(mixing);
    for (int at = 0; at < count; at += block)
        for (const auto& voice : voices) voice->AddTo(out + at, std::min(block, count - at));
    RemoveSilent();
    // Many loud sounds at once are pressed together instead of cut off.
    for (SoundFrame* frame = out; frame != out + count; ++frame)
        *frame = {std::tanh(frame->left), std::tanh(frame->right)};
}

}  // namespace

SoundSource::SoundSource() {
    std::lock_guard lock(mixing);
    voice_ = voices.emplace_back(std::make_shared<SoundVoice>());
}

SoundSource::~SoundSource() {
    std::lock_guard lock(mixing);
    voice_->FadeAway();
    std::erase(voices, voice_);
}

void SoundSource::SetClip(std::shared_ptr<SoundClip> clip) {
    if (clip == voice_->clip) return;
    Stop();
    std::lock_guard lock(mixing);
    voice_->clip = std::move(clip);
}

void SoundSource::Play() {
    if (!voice_->clip) return;
    std::shared_future<Samples> data = DataOf(*voice_->clip);
    std::lock_guard lock(mixing);
    voice_->FadeAway();
    voice_->data = std::move(data);
    voice_->position = 0;
    voice_->playing = true;
    voice_->paused = false;
}

void SoundSource::PlayOnce(const std::shared_ptr<SoundClip>& clip) {
    if (!clip) return;
    auto once = std::make_shared<SoundVoice>();
    once->clip = clip;
    once->data = DataOf(*clip);
    once->playing = true;
    once->owned = false;
    once->ignores_global_pause = voice_->ignores_global_pause;
    once->volume = voice_->volume;
    once->pitch = voice_->pitch;
    std::lock_guard lock(mixing);
    once->group = voice_->group;
    voices.push_back(once);
}

void SoundSource::Stop() {
    std::lock_guard lock(mixing);
    voice_->FadeAway();
    voice_->playing = voice_->paused = false;
    voice_->position = 0;
}

void SoundSource::Pause() {
    std::lock_guard lock(mixing);
    voice_->paused = voice_->playing;
}

void SoundSource::Resume() {
    std::lock_guard lock(mixing);
    voice_->paused = false;
}

bool SoundSource::IsPlaying() const {
    std::lock_guard lock(mixing);
    return voice_->playing && !voice_->paused;
}

bool SoundSource::IsPaused() const {
    std::lock_guard lock(mixing);
    return voice_->playing && voice_->paused;
}

float SoundSource::Position() const {
    std::lock_guard lock(mixing);
    return float(voice_->position);
}

void SoundSource::SetPosition(float seconds) {
    if (!voice_->clip) return;
    std::lock_guard lock(mixing);
    voice_->FadeAway();
    voice_->position = std::clamp(seconds, 0.0f, voice_->clip->Length());
}

void SoundSource::SetLoop(bool loop) {
    std::lock_guard lock(mixing);
    voice_->loop = loop;
}

void SoundSource::SetVolume(float volume) {
    std::lock_guard lock(mixing);
    voice_->volume = std::clamp(volume, 0.0f, 1.0f);
}

void SoundSource::SetPitch(float pitch) {
    std::lock_guard lock(mixing);
    voice_->pitch = std::max(pitch, 0.0f);
}

void SoundSource::SetGroup(const std::string& name) {
    std::lock_guard lock(mixing);
    voice_->group = FindGroup(name);
}

void SoundSource::SetIgnoresGlobalPause(bool ignores) {
    std::lock_guard lock(mixing);
    voice_->ignores_global_pause = ignores;
}

// Only this thread changes these, so it reads them without the lock.
std::shared_ptr<SoundClip> SoundSource::Clip() const {
    return voice_->clip;
}
bool SoundSource::Loop() const {
    return voice_->loop;
}
float SoundSource::Volume() const {
    return voice_->volume;
}
float SoundSource::Pitch() const {
    return voice_->pitch;
}
const std::string& SoundSource::Group() const {
    return voice_->group->first;
}
bool SoundSource::IgnoresGlobalPause() const {
    return voice_->ignores_global_pause;
}

namespace Audio {
namespace {

float* FindParameter(const std::string& name) {
    if (name.starts_with("Volume_")) return &FindGroup(name.substr(7))->second.decibels;
    if (name.starts_with("Pitch_")) return &FindGroup(name.substr(6))->second.pitch;
    LogWarning("Sound groups have no parameter " + name);
    return nullptr;
}

}  // namespace

void SetParameter(const std::string& name, float value) {
    std::lock_guard lock(mixing);
    if (float* parameter = FindParameter(name)) *parameter = value;
}

float Parameter(const std::string& name) {
    std::lock_guard lock(mixing);
    const float* parameter = FindParameter(name);
    return parameter ? *parameter : 0;
}

bool IsPaused() {
    return all_paused;
}

void SetPaused(bool paused) {
    std::lock_guard lock(mixing);
    all_paused = paused;
}

bool OpenDevice() {
    const SDL_AudioSpec wanted{
        .freq = kSampleRate, .format = AUDIO_F32SYS, .channels = 2, .samples = 1024, .callback = Mix};
    if (device) return true;
    if (SDL_InitSubSystem(SDL_INIT_AUDIO) == 0) device = SDL_OpenAudioDevice(nullptr, 0, &wanted, nullptr, 0);
    if (!device) {
        LogWarning(std::string("The game is silent: ") + SDL_GetError());
        return false;
    }
    std::atexit(CloseDevice);  // no more sound is asked for when the voices are gone
    SDL_PauseAudioDevice(device, 0);
    return true;
}

void CloseDevice() {
    if (device) SDL_CloseAudioDevice(device);
    device = 0;
}

void Advance(float seconds) {
    if (device) return;
    std::lock_guard lock(mixing);
    for (const auto& voice : voices)
        if (voice->Runs()) voice->Move(seconds);
    RemoveSilent();
}

}  // namespace Audio
}  // namespace engine
