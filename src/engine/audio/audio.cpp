#include "engine/audio/audio.h"

#include <SDL.h>
#include <dlfcn.h>

#include <algorithm>
#include <chrono>
#include <cstdlib>
#include <future>
#include <thread>
#include <utility>

#include "engine/audio/mixer.h"
#include "engine/base/log.h"
#include "engine/data/describe.h"
#include "engine/data/formats.h"

namespace engine {
namespace {

using Lock = std::lock_guard<std::mutex>;

constexpr size_t kMostMusic = 40u << 20, kMostEffects = 32u << 20;  // bytes in memory; the disk cache holds more

SDL_AudioDeviceID device = 0;
bool is_lost = false;  // the sound server or the card has disappeared, but may return

bool HasLoudspeakers() {
    return device || is_lost;
}

SoundData DataOf(SoundClip& clip) {
    return HasLoudspeakers() ? clip.Data() : SoundData();
}

}  // namespace

void PlaySound(std::string_view name, const SoundOptions& options) {
    const std::shared_ptr<SoundClip> clip = FindSound(name);
    if (!clip) return;
    const auto voice = std::make_shared<mixer::Voice>();
    voice->clip = clip;
    voice->owned = false;
    voice->volume = std::clamp(options.volume, 0.0f, 1.0f);
    voice->pitch = std::max(options.pitch, 0.0f);
    SoundData data = DataOf(*clip);
    const Lock lock(mixer::lock);
    voice->group = mixer::FindGroup(options.group);
    voice->Begin(std::move(data));
    mixer::voices.push_back(voice);
}

SoundSource::SoundSource() : voice_(std::make_shared<mixer::Voice>()) {
    const Lock lock(mixer::lock);
    voice_->group = mixer::FindGroup("");
    mixer::voices.push_back(voice_);
}

SoundSource::~SoundSource() {
    const Lock lock(mixer::lock);
    voice_->FadeAway();
    std::erase(mixer::voices, voice_);
}

void SoundSource::SetClip(std::shared_ptr<SoundClip> clip) {
    if (clip == voice_->clip) return;
    Stop();
    const Lock lock(mixer::lock);
    voice_->clip = std::move(clip);
}

void SoundSource::Play() {
    if (!voice_->clip) return;
    SoundData data = DataOf(*voice_->clip);
    const Lock lock(mixer::lock);
    voice_->Begin(std::move(data));
}

void SoundSource::Stop() {
    const Lock lock(mixer::lock);
    voice_->FadeAway();
    voice_->playing = voice_->paused = false;
    voice_->position = 0;
}

void SoundSource::Pause() {
    const Lock lock(mixer::lock);
    voice_->paused = voice_->playing;
}

void SoundSource::Resume() {
    const Lock lock(mixer::lock);
    voice_->paused = false;
}

bool SoundSource::IsPlaying() const {
    const Lock lock(mixer::lock);
    return voice_->playing && !voice_->paused;
}

bool SoundSource::IsPaused() const {
    const Lock lock(mixer::lock);
    return voice_->playing && voice_->paused;
}

float SoundSource::Position() const {
    const Lock lock(mixer::lock);
    return float(voice_->position);
}

void SoundSource::SetPosition(float seconds) {
    if (!voice_->clip) return;
    const Lock lock(mixer::lock);
    voice_->FadeAway();
    voice_->position = std::clamp(seconds, 0.0f, voice_->clip->Length());
}

void SoundSource::SetLoop(bool loop) {
    const Lock lock(mixer::lock);
    voice_->loop = loop;
}

void SoundSource::SetVolume(float volume) {
    const Lock lock(mixer::lock);
    voice_->volume = std::clamp(volume, 0.0f, 1.0f);
}

void SoundSource::SetPitch(float pitch) {
    const Lock lock(mixer::lock);
    voice_->pitch = std::max(pitch, 0.0f);
}

void SoundSource::SetGroup(const std::string& name) {
    const Lock lock(mixer::lock);
    voice_->group = mixer::FindGroup(name);
}

void SoundSource::SetIgnoresGlobalPause(bool ignores) {
    const Lock lock(mixer::lock);
    voice_->ignores_global_pause = ignores;
}

// Only the main thread changes these values, so it can read them without the lock.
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
    return voice_->group->name;
}
bool SoundSource::IgnoresGlobalPause() const {
    return voice_->ignores_global_pause;
}

namespace Audio {
namespace {

struct WrittenGroup {
    std::string in;
    OrderedMap<std::string, float> gives_way;
    DESCRIBE(WrittenGroup, fields(in, gives_way))
};

float* FindParameter(const std::string& name) {
    if (name.starts_with("Volume_")) return &mixer::FindGroup(name.substr(7))->decibels;
    if (name.starts_with("Pitch_")) return &mixer::FindGroup(name.substr(6))->pitch;
    LogWarning("Sound groups have no parameter " + name);
    return nullptr;
}

void Mix(void*, Uint8* bytes, int size) {
    const Lock lock(mixer::lock);
    mixer::Mix(reinterpret_cast<SoundFrame*>(bytes), size / int(sizeof(SoundFrame)));
}

bool Open() {
    const SDL_AudioSpec wanted{
        .freq = kSampleRate, .format = AUDIO_F32SYS, .channels = 2, .samples = 1024, .callback = Mix};
    device = SDL_OpenAudioDevice(nullptr, 0, &wanted, nullptr, 0);
    if (device) SDL_PauseAudioDevice(device, 0);
    return device;
}

void LookForDevice() {
    SDL_QuitSubSystem(SDL_INIT_AUDIO);  // SDL still refers to the sound server that has disappeared
    if (SDL_InitSubSystem(SDL_INIT_AUDIO) != 0 || SDL_GetNumAudioDevices(0) == 0 || !Open()) return;
    is_lost = false;
    LogInfo("The sound device is available again");
}

// Notices when the device is lost, and then looks for it at growing intervals.
void FollowDevice(float seconds) {
    constexpr float kFirstRetrySeconds = 1, kMaxRetrySeconds = 8;
    static float waits = 0, pause = 0;
    if (device && SDL_GetAudioDeviceStatus(device) == SDL_AUDIO_STOPPED) {
        LogWarning("The sound device has disappeared: there is no sound until it returns");
        // Stay with this driver. Another one would occupy the card, so that the sound server couldn't return.
        SDL_SetHint(SDL_HINT_AUDIODRIVER, SDL_GetCurrentAudioDriver());
        SDL_CloseAudioDevice(std::exchange(device, 0));
        is_lost = true;
        waits = 0;
        pause = kFirstRetrySeconds;
    }
    if (!is_lost || (waits += seconds) < pause) return;
    waits = 0;
    pause = std::min(pause * 2, kMaxRetrySeconds);
    LookForDevice();
}

}  // namespace

void SetParameter(const std::string& name, float value) {
    const Lock lock(mixer::lock);
    if (float* parameter = FindParameter(name)) *parameter = value;
}

float Parameter(const std::string& name) {
    const Lock lock(mixer::lock);
    const float* parameter = FindParameter(name);
    return parameter ? *parameter : 0;
}

bool LoadGroups(std::string_view json, std::string_view source) {
    const auto written = FromAsset<OrderedMap<std::string, WrittenGroup>>(json, source);
    if (!written) return false;
    const Lock lock(mixer::lock);
    for (const auto& [name, group] : *written) {
        mixer::Group* known = mixer::FindGroup(name);
        mixer::Group* in = group.in.empty() ? nullptr : mixer::FindGroup(group.in);
        for (const mixer::Group* around = in; around; around = around->in)
            if (around == known) in = nullptr;
        if (!in && !group.in.empty()) LogError(std::string(source) + ": " + name + " contains itself");
        known->in = in;
        known->gives_way.clear();
        for (const auto& [other, decibels] : group.gives_way)
            known->gives_way.push_back({mixer::FindGroup(other), decibels});
    }
    return true;
}

bool IsPaused() {
    return mixer::all_paused;
}

void SetPaused(bool paused) {
    const Lock lock(mixer::lock);
    mixer::all_paused = paused;
}

// If a machine has no sound card, ALSA writes many lines of its own, all of which say what OpenDevice() says in one.
// Debian's SDL is linked with ALSA. Where SDL isn't, this does nothing.
static void IgnoreMessage(const char* file, int line, const char* function, int error, const char* format, ...) {}
static void SilenceAlsa() {
    const auto set =
        reinterpret_cast<int (*)(decltype(&IgnoreMessage))>(dlsym(RTLD_DEFAULT, "snd_lib_error_set_handler"));
    if (set) set(&IgnoreMessage);
}

bool OpenDevice() {
    if (HasLoudspeakers()) return true;
    SilenceAlsa();
    if (SDL_InitSubSystem(SDL_INIT_AUDIO) != 0 || !Open()) {
        LogWarning(std::string("The game has no sound, because no sound device can be used: ") + SDL_GetError());
        return false;
    }
    std::atexit(CloseDevice);  // otherwise the audio thread would use voices that are destroyed already
    return true;
}

void CloseDevice() {
    is_lost = false;
    if (!device) return;
    // Closing waits until the sound server asks for more data, which never happens while another user has the card. So
    // a detached thread closes the device, and the program may end before it is done.
    std::packaged_task<void()> close([closing = std::exchange(device, 0)] { SDL_CloseAudioDevice(closing); });
    const std::future<void> closed = close.get_future();
    std::thread(std::move(close)).detach();
    closed.wait_for(std::chrono::seconds(1));
}

void Prepare(SoundClip& clip) {
    if (HasLoudspeakers()) clip.Prepare();
}

void Advance(float seconds) {
    FollowDevice(seconds);
    mixer::FinishedSounds finished;  // destroyed after the lock is released, to keep the lock short
    {
        const Lock lock(mixer::lock);
        if (!device) mixer::Advance(seconds);
        finished = mixer::TakeFinished();
        for (const auto& voice : mixer::voices)
            if (voice->playing) voice->clip->MarkInUse();
    }
    SoundClip::EvictUnheard(seconds, kMostMusic, kMostEffects);
}

}  // namespace Audio
}  // namespace engine
