#include "engine/audio/sound_clip.h"

#include <SDL.h>

#include <cstring>
#include <map>

#include "engine/audio/tone.h"
#include "engine/base/log.h"
#include "engine/base/ordered_map.h"
#include "engine/data/forms.h"
#include "engine/platform/files.h"

namespace engine {
namespace {

struct SoundEntry : Tone {
    std::string file;
    DESCRIBE(SoundEntry, base(Tone), fields(file))
};

std::map<std::string, std::shared_ptr<SoundClip>, std::less<>> sounds;

// Any WAV file in the form that the loudspeakers want; empty when it can't be read.
Samples ReadWav(std::string_view bytes) {
    SDL_AudioSpec found;
    Uint8* data = nullptr;
    Uint32 size = 0;
    if (!SDL_LoadWAV_RW(SDL_RWFromConstMem(bytes.data(), int(bytes.size())), 1, &found, &data, &size)) return {};
    const std::unique_ptr<Uint8, decltype(&SDL_FreeWAV)> owner(data, SDL_FreeWAV);

    SDL_AudioCVT converter;
    if (SDL_BuildAudioCVT(&converter, found.format, found.channels, found.freq, AUDIO_F32SYS, 2, kSampleRate) < 0)
        return {};
    std::vector<Uint8> buffer(size_t(size) * size_t(converter.len_mult));
    std::memcpy(buffer.data(), data, size);
    converter.buf = buffer.data();
    converter.len = int(size);
    if (SDL_ConvertAudio(&converter) != 0) return {};
    Samples samples(size_t(converter.len_cvt) / sizeof(SoundFrame));
    std::memcpy(samples.data(), buffer.data(), samples.size() * sizeof(SoundFrame));
    return samples;
}

std::shared_ptr<SoundClip> MakeClip(const Folder& folder, const std::string& name, const SoundEntry& entry) {
    if (entry.file.empty()) return ToneClip(name, entry);
    const FileContent file = folder.Read(entry.file);
    if (file) return WavClip(name, file.bytes);
    LogError("Sound " + name + ": " + file.text);
    return nullptr;
}

}  // namespace

SoundClip::SoundClip(std::string name, float length, std::function<Samples()> make)
    : name_(std::move(name)), length_(length), make_(std::move(make)) {}

std::shared_future<Samples> SoundClip::Data() {
    if (!data_.valid()) data_ = std::async(std::launch::async, make_).share();
    return data_;
}

std::shared_ptr<SoundClip> ToneClip(const std::string& name, const Tone& tone) {
    if (const std::string problem = ToneProblem(tone); !problem.empty()) {
        LogError("Sound " + name + ": " + problem);
        return nullptr;
    }
    return std::make_shared<SoundClip>(name, ToneLength(tone), [tone] { return RenderTone(tone); });
}

std::shared_ptr<SoundClip> WavClip(const std::string& name, std::string_view bytes) {
    const Samples samples = ReadWav(bytes);
    if (samples.empty()) {
        LogError("Sound " + name + ": not a readable WAV file");
        return nullptr;
    }
    const float length = float(samples.size()) / kSampleRate;
    return std::make_shared<SoundClip>(name, length, [bytes = std::string(bytes)] { return ReadWav(bytes); });
}

bool LoadSounds(const Folder& folder, std::string_view table) {
    const FileContent file = folder.Read(table);
    if (!file) {
        LogError(file.text);
        return false;
    }
    const auto entries = FromJson<OrderedMap<std::string, SoundEntry>>(file.bytes, table);
    if (!entries) return false;
    for (const auto& [name, entry] : *entries)
        if (auto clip = MakeClip(folder, name, entry)) sounds[name] = std::move(clip);
    return true;
}

std::shared_ptr<SoundClip> FindSound(std::string_view name) {
    const auto found = sounds.find(name);
    return found == sounds.end() ? nullptr : found->second;
}

}  // namespace engine
