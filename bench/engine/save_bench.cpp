// Measures what a frame costs after a preference has changed, compared with waiting until the disk has it.
#include <benchmark/benchmark.h>

#include <cstdlib>

#include "engine/platform/preferences.h"

using namespace engine;

namespace {

// Lets the disk finish between two measurements, as it could between two changes in the game.
void ChangeOne(benchmark::State& state, const std::function<void()>& save) {
    std::string folder = (std::filesystem::temp_directory_path() / "bench-XXXXXX").string();
    if (!mkdtemp(folder.data()) || !OpenPlayerData(folder)) std::abort();
    for (int i = 0; i < 40; ++i) Preferences::SetInt("number " + std::to_string(i), i);
    int value = 0;
    for (auto _ : state) {
        Preferences::SetInt("number 0", ++value);
        save();
        state.PauseTiming();
        Preferences::Save();
        state.ResumeTiming();
    }
    ClosePlayerData();
    std::filesystem::remove_all(folder);
}

void InAFrame(benchmark::State& state) {
    ChangeOne(state, Preferences::SaveChanges);
}
BENCHMARK(InAFrame)->Name("Preferences/Saved by a frame")->Unit(benchmark::kMicrosecond)->UseRealTime();

void AtOnce(benchmark::State& state) {
    ChangeOne(state, [] { Preferences::Save(); });
}
BENCHMARK(AtOnce)->Name("Preferences/Saved at once")->Unit(benchmark::kMicrosecond)->UseRealTime();

}  // namespace
