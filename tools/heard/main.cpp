// Says how often some play repeated its music, or how even its loudness was.
//
//   build/heard hour.csv              written by ./play --music
//   build/heard walk.csv walk.raw     the same, and what SDL_AUDIODRIVER=disk has recorded meanwhile

#include <algorithm>
#include <cmath>
#include <cstdio>
#include <filesystem>
#include <fstream>
#include <map>
#include <string>
#include <vector>

#include "engine/audio/loudness.h"
#include "engine/audio/music_reader.h"
#include "engine/audio/render.h"
#include "engine/audio/sound_table.h"
#include "engine/base/text.h"
#include "engine/platform/files.h"

namespace {

constexpr double kShortStay = 8;  // seconds in which a place isn't yet heard

struct Second {
    double at;
    std::string screen, piece, family;
    double position;
};

std::vector<Second> ReadSeconds(const std::filesystem::path& path) {
    std::vector<Second> seconds;
    std::ifstream file(path);
    std::string line;
    std::getline(file, line);
    while (std::getline(file, line)) {
        const std::vector<std::string> words = engine::Split(line, ',');
        if (words.size() != 5) continue;
        seconds.push_back({engine::ParseNumber<double>(words[0]).value_or(0), words[1], words[2], words[3],
                           engine::ParseNumber<double>(words[4]).value_or(0)});
    }
    return seconds;
}

// ---- Variety ----

// The strains of a tune, by where they begin: in seconds.
using Strains = std::map<double, std::string>;

Strains StrainsOf(const std::string& tune) {
    Strains strains{{0, "all"}};
    const auto written = engine::FindWritten(tune);
    if (!written) return strains;
    for (const engine::ReadStrain& strain : engine::ReadAsMusician(written->score, *written->instruments).strains)
        strains[double(strain.start)] = strain.name;
    return strains;
}

struct Tune {
    int seconds = 0;
    Strains strains;
    std::map<std::string, int> times;  // that each strain was heard
    double last = -1;
    std::string last_strain;

    // One that was interrupted and goes on is heard once.
    void Hear(double position) {
        ++seconds;
        const std::string& strain = std::prev(strains.upper_bound(position))->second;
        if (strain != last_strain || position < last) ++times[strain];
        last = position;
        last_strain = strain;
    }
};

void PrintVariety(const std::vector<Second>& heard) {
    std::map<std::string, int> pieces;  // seconds
    std::map<std::string, Tune> tunes;  // whoever plays them
    for (const Second& now : heard) {
        ++pieces[now.piece.empty() ? "(silence)" : now.piece];
        if (now.family.empty()) continue;
        const auto [tune, is_new] = tunes.try_emplace(now.family);
        if (is_new) tune->second.strains = StrainsOf(now.family);
        tune->second.Hear(now.position);
    }

    const auto share = [&](int seconds) { return 100 * double(seconds) / double(heard.size()); };
    std::vector<std::pair<int, std::string>> order;
    for (const auto& [piece, seconds] : pieces) order.emplace_back(seconds, piece);
    std::ranges::sort(order, std::greater());
    std::printf("%-24s share of %.0f minutes\n", "piece", double(heard.size()) / 60);
    for (const auto& [seconds, piece] : order) std::printf("%-24s %4.0f %%\n", piece.c_str(), share(seconds));

    std::printf("\n%-24s share, and how often each strain was heard\n", "tune, whoever plays it");
    for (const auto& [name, tune] : tunes) {
        std::printf("%-24s %4.0f %% ", name.c_str(), share(tune.seconds));
        for (const auto& [strain, times] : tune.times) std::printf("  %s %d", strain.c_str(), times);
        std::printf("\n");
    }
}

// ---- Loudness ----

struct Stay {
    std::string screen;
    double from, to;
    float loudness = 0;
};

std::vector<Stay> Stays(const std::vector<Second>& heard) {
    std::vector<Stay> stays;
    for (const Second& now : heard) {
        if (stays.empty() || stays.back().screen != now.screen) stays.push_back({now.screen, now.at, now.at});
        stays.back().to = now.at + 1;
    }
    std::erase_if(stays, [](const Stay& stay) { return stay.to - stay.from < kShortStay; });
    return stays;
}

// The recording may run a little slower or faster than the game.
void Measure(std::vector<Stay>& stays, const std::filesystem::path& recording, double length) {
    const double frames = double(std::filesystem::file_size(recording)) / sizeof(engine::SoundFrame);
    std::ifstream file(recording, std::ios::binary);
    for (Stay& stay : stays) {
        const auto from = size_t(frames * stay.from / length), to = size_t(frames * std::min(stay.to / length, 1.0));
        engine::Samples sound(to - from);
        file.seekg(std::streamoff(from * sizeof(engine::SoundFrame)));
        file.read(reinterpret_cast<char*>(sound.data()), std::streamsize(sound.size() * sizeof(engine::SoundFrame)));
        stay.loudness = engine::Loudness(sound);
    }
}

void PrintLoudness(const std::vector<Stay>& stays) {
    std::map<std::string, std::vector<float>> screens;
    for (const Stay& stay : stays) screens[stay.screen].push_back(stay.loudness);
    std::printf("\n%-24s LUFS, from the softest stay to the loudest\n", "screen");
    for (const auto& [screen, loudness] : screens)
        std::printf("%-24s %5.1f to %5.1f\n", screen.c_str(), double(std::ranges::min(loudness)),
                    double(std::ranges::max(loudness)));

    std::vector<std::pair<float, size_t>> steps;
    for (size_t i = 1; i < stays.size(); ++i)
        steps.emplace_back(std::abs(stays[i].loudness - stays[i - 1].loudness), i);
    std::ranges::sort(steps, std::greater());
    std::printf("\nThe greatest steps from one to the next:\n");
    for (size_t i = 0; i < std::min<size_t>(steps.size(), 8); ++i) {
        const Stay &before = stays[steps[i].second - 1], &after = stays[steps[i].second];
        std::printf("%5.1f  from %s to %s after %.0f s\n", double(steps[i].first), before.screen.c_str(),
                    after.screen.c_str(), after.from);
    }
}

}  // namespace

int main(int count, char** words) {
    const std::vector<Second> heard = count > 1 ? ReadSeconds(words[1]) : std::vector<Second>();
    if (heard.empty()) {
        std::fprintf(stderr, "build/heard hour.csv, or build/heard walk.csv walk.raw\n");
        return 2;
    }
    if (count == 2) {
        if (!engine::OpenPackage(ASSETS_FOLDER) || !engine::LoadSounds(engine::Package())) return 1;
        PrintVariety(heard);
    } else {
        std::vector<Stay> stays = Stays(heard);
        Measure(stays, words[2], heard.back().at + 1);
        PrintLoudness(stays);
    }
    return 0;
}
