// Reports how often the game repeated its music while it was played or, with a recording, how much the loudness varied.
// The exit code is 1 if that was too much.
//
//   build/heard hour.csv              written by ./play --music
//   build/heard walk.csv walk.raw     the second file was recorded at the same time, with SDL_AUDIODRIVER=disk

#include <algorithm>
#include <cmath>
#include <cstdio>
#include <filesystem>
#include <fstream>
#include <map>
#include <ranges>
#include <string>
#include <system_error>
#include <vector>

#include "engine/audio/loudness.h"
#include "engine/audio/performance.h"
#include "engine/audio/render.h"
#include "engine/audio/sound_table.h"
#include "engine/base/text.h"
#include "engine/platform/files.h"

namespace {

constexpr double kShortStay = 8;    // seconds; shorter visits to a screen aren't measured
constexpr float kGreatestStep = 5;  // LUFS; how much louder or softer one visit may be than the one before

struct Second {
    double at;
    std::string screen, piece;
    double position;
};

std::vector<Second> ReadSeconds(const std::filesystem::path& path) {
    std::vector<Second> seconds;
    std::ifstream file(path);
    std::string line;
    std::getline(file, line);
    while (std::getline(file, line)) {
        const std::vector<std::string> words = engine::Split(line, ',');
        if (words.size() != 4) continue;
        seconds.push_back({engine::ParseNumber<double>(words[0]).value_or(0), words[1], words[2],
                           engine::ParseNumber<double>(words[3]).value_or(0)});
    }
    return seconds;
}

// ---- Variety ----

constexpr double kMostOfAPiece = 20;  // percent of the time that one piece may take up
constexpr double kMostTimes = 15;     // how often one tune may be heard

// The notes of a strain's tune, for each bar. If several voices play the tune in a bar, only the first one counts; if
// none does, the bar is empty.
using Tune = std::vector<std::vector<int>>;

Tune TuneOf(const engine::Performance& played, const engine::PlayedStrain& strain, float bar) {
    constexpr float soon = 0.05f;  // seconds; on purpose, notes are sometimes played a little early
    Tune tune(size_t(std::lround(strain.length / bar)));
    for (size_t i = 0; i < tune.size(); ++i) {
        const float from = strain.start + float(i) * bar - soon;
        for (const engine::PlayedVoice& voice : played.voices) {
            if (!voice.name.starts_with("tune") || !tune[i].empty()) continue;
            for (const auto& [start, loudness, note] : voice.notes) {
                if (start < from || start >= from + bar) continue;
                tune[i].push_back(engine::KeyOf(note.to));
                for (const engine::Note::Turn& turn : note.turns) tune[i].push_back(engine::KeyOf(turn.to));
            }
        }
    }
    return tune;
}

// Returns whether more than half of the bars are the same: a tune may have another ending when it returns.
bool IsSame(const Tune& a, const Tune& b) {
    size_t played = 0, same = 0;
    for (size_t bar = 0; bar < std::min(a.size(), b.size()); ++bar) {
        played += !a[bar].empty() || !b[bar].empty();
        same += !a[bar].empty() && a[bar] == b[bar];
    }
    return same * 2 > played;
}

// Counts how often each tune was heard, whatever instrument plays it. Half a strain counts as half.
class Tunes {
public:
    void Hear(const Second& now) {
        const std::vector<Strain>& strains = StrainsOf(now.piece);
        const auto next = std::ranges::upper_bound(strains, now.position, {}, &Strain::start);
        if (next != strains.begin()) known_[std::prev(next)->tune].times += 1 / std::prev(next)->length;
    }

    bool Print() {
        std::ranges::sort(known_, std::greater(), &Known::times);
        std::printf("\n%-40s heard, at most %.0f times\n", "tune, on any instrument", kMostTimes);
        for (const Known& tune : known_ | std::views::take(8))
            std::printf("%-40s %4.1f%s\n", tune.name.c_str(), tune.times, tune.times > kMostTimes ? "  too often" : "");
        return known_.empty() || known_.front().times <= kMostTimes;
    }

private:
    struct Known {
        std::string name;
        Tune tune;
        double times = 0;
    };
    struct Strain {
        double start, length;  // seconds
        size_t tune;           // index in known_
    };

    const std::vector<Strain>& StrainsOf(const std::string& piece) {
        const auto [strains, is_new] = pieces_.try_emplace(piece);
        const auto written = is_new ? engine::FindWrittenSound(piece) : std::nullopt;
        if (!written || !written->score.loop) return strains->second;
        const engine::Score& score = written->score;
        const engine::Performance played = engine::Perform(score);
        const float bar = float(score.bar) * score.step * 60 / score.bpm;
        for (const engine::PlayedStrain& strain : played.strains)
            strains->second.push_back({double(strain.start), double(strain.length),
                                       Number({piece + " " + strain.name, TuneOf(played, strain, bar)})});
        return strains->second;
    }

    size_t Number(Known tune) {
        const auto found =
            std::ranges::find_if(known_, [&](const Known& known) { return IsSame(known.tune, tune.tune); });
        const auto number = size_t(found - known_.begin());
        if (found == known_.end()) known_.push_back(std::move(tune));
        return number;
    }

    std::vector<Known> known_;
    std::map<std::string, std::vector<Strain>> pieces_;
};

// Prints how long each piece and how often each tune was heard. Returns whether the music was varied enough.
bool PrintVariety(const std::vector<Second>& heard) {
    std::map<std::string, int> pieces;  // seconds
    Tunes tunes;
    for (const Second& now : heard) {
        ++pieces[now.piece.empty() ? "(silence)" : now.piece];
        tunes.Hear(now);
    }
    std::vector<std::pair<int, std::string>> order;
    for (const auto& [piece, seconds] : pieces) order.emplace_back(seconds, piece);
    std::ranges::sort(order, std::greater());
    bool is_varied = true;
    std::printf("%-40s share of %.0f minutes, at most %.0f %%\n", "piece", double(heard.size()) / 60, kMostOfAPiece);
    for (const auto& [seconds, piece] : order) {
        const double share = 100 * double(seconds) / double(heard.size());
        const bool is_too_much = share > kMostOfAPiece;
        is_varied &= !is_too_much;
        std::printf("%-40s %4.1f %%%s\n", piece.c_str(), share, is_too_much ? "  too much" : "");
    }
    return tunes.Print() && is_varied;
}

// ---- Loudness ----

struct Stay {
    std::string screen;
    double from, to;
    float loudness = 0;
};

// Returns the visits to screens, except for short ones. A visit begins with its music, which may first have to be
// rendered.
std::vector<Stay> Stays(const std::vector<Second>& heard) {
    std::vector<Stay> stays;
    for (const Second& now : heard) {
        const bool is_new = stays.empty() || stays.back().screen != now.screen;
        if (is_new && now.piece.empty()) continue;
        if (is_new) stays.push_back({now.screen, now.at, now.at});
        stays.back().to = now.at + 1;
    }
    std::erase_if(stays, [](const Stay& stay) { return stay.to - stay.from < kShortStay; });
    return stays;
}

// Measures the loudness of each visit to a screen. The recording may run a little slower or faster than the game, so
// times are scaled.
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

// Prints how loud each screen was. Returns whether the loudness never changed too much from one visit to the next.
bool PrintLoudness(const std::vector<Stay>& stays) {
    std::map<std::string, std::vector<float>> screens;
    for (const Stay& stay : stays) screens[stay.screen].push_back(stay.loudness);
    std::printf("\n%-24s LUFS, from the softest visit to the loudest\n", "screen");
    for (const auto& [screen, loudness] : screens)
        std::printf("%-24s %5.1f to %5.1f\n", screen.c_str(), double(std::ranges::min(loudness)),
                    double(std::ranges::max(loudness)));

    std::vector<std::pair<float, size_t>> steps;
    for (size_t i = 1; i < stays.size(); ++i)
        steps.emplace_back(std::abs(stays[i].loudness - stays[i - 1].loudness), i);
    std::ranges::sort(steps, std::greater());
    std::printf("\nThe greatest changes from one visit to the next, at most %.0f:\n", double(kGreatestStep));
    for (size_t i = 0; i < std::min<size_t>(steps.size(), 8); ++i) {
        const Stay &before = stays[steps[i].second - 1], &after = stays[steps[i].second];
        std::printf("%5.1f  from %s to %s after %.0f s%s\n", double(steps[i].first), before.screen.c_str(),
                    after.screen.c_str(), after.from, steps[i].first > kGreatestStep ? "  too much" : "");
    }
    return steps.empty() || steps.front().first <= kGreatestStep;
}

}  // namespace

int main(int count, char** words) {
    const std::vector<Second> heard = count > 1 ? ReadSeconds(words[1]) : std::vector<Second>();
    if (heard.empty()) {
        std::fprintf(stderr,
                     "Reports how often the music repeated itself or, with a recording, how much the loudness varied:\n"
                     "build/heard hour.csv, or build/heard walk.csv walk.raw\n");
        return 2;
    }
    if (count == 2) {
        if (!engine::OpenPackage(ASSETS_FOLDER) || !engine::LoadSounds(engine::Package())) return 1;
        return PrintVariety(heard) ? 0 : 1;
    }
    std::error_code problem;
    if (std::filesystem::file_size(words[2], problem) == 0 || problem) {
        std::fprintf(stderr, "%s: there is no recording\n", words[2]);
        return 2;
    }
    std::vector<Stay> stays = Stays(heard);
    Measure(stays, words[2], heard.back().at + 1);
    return PrintLoudness(stays) ? 0 : 1;
}
