// Measures the sounds of the game, and writes them as WAV files for other programs to play.
//
//   build/listen [part of a name] [folder for the files]

#include <cstdio>
#include <filesystem>
#include <fstream>

#include "engine/audio/sound_check.h"
#include "engine/audio/sound_table.h"
#include "engine/platform/files.h"

namespace {

void WriteWav(const std::filesystem::path& path, const engine::Recording& recording) {
    std::ofstream file(path, std::ios::binary);
    const auto put = [&](uint32_t value, int size) { file.write(reinterpret_cast<const char*>(&value), size); };
    const auto size = uint32_t(recording.size() * sizeof(engine::StoredFrame));
    file << "RIFF";
    put(36 + size, 4);
    file << "WAVEfmt ";
    put(16, 4), put(1, 2), put(2, 2), put(engine::kSampleRate, 4), put(engine::kSampleRate * 4, 4), put(4, 2),
        put(16, 2);
    file << "data";
    put(size, 4);
    file.write(reinterpret_cast<const char*>(recording.data()), size);
}

std::string FileName(std::string name) {
    for (char& sign : name)
        if (sign == '/') sign = '-';
    return name + ".wav";
}

}  // namespace

int main(int count, char** words) {
    const std::string part = count > 1 ? words[1] : "";
    const std::filesystem::path folder = count > 2 ? words[2] : "";
    if (!engine::OpenPackage(ASSETS_FOLDER) || !engine::LoadSounds(engine::Package())) return 1;
    if (!folder.empty()) std::filesystem::create_directories(folder);

    int faults = 0;
    std::printf("%-40s %7s %6s %7s %7s\n", "sound", "seconds", "peak", "LUFS", "loudest");
    for (const std::string& name : engine::SoundNames()) {
        if (name.find(part) == name.npos) continue;
        const auto clip = engine::FindSound(name);
        if (!clip) continue;
        const engine::Heard heard = engine::Listen(*clip);
        const std::string fault = engine::FaultOf(heard);
        faults += !fault.empty();
        std::printf("%-40s %7.2f %6.2f %7.1f %7.1f %s\n", name.c_str(), double(heard.seconds), double(heard.peak),
                    double(heard.loudness), double(heard.loudest), fault.c_str());
        if (!folder.empty()) WriteWav(folder / FileName(name), clip->Data().get());
        clip->ReleaseData();
    }
    return faults > 0;
}
