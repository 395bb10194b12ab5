// Measures what sound costs: reading the tables at the start, creating sounds on other threads, and mixing them all the
// time.

#include <benchmark/benchmark.h>

#include "engine/audio/mixer.h"
#include "engine/audio/sound_table.h"
#include "engine/platform/files.h"

namespace {

using namespace engine;

// The package has to be open before its sounds can be read, so a failure of the first skips the
// second. Each benchmark calls this itself and thus also works when it runs alone.
bool LoadAll() {
    return OpenPackage(ASSETS_FOLDER) && LoadSounds(Package());
}

void ReadingTheTablesOfSounds(benchmark::State& state) {
    for (auto _ : state)
        if (!LoadAll()) state.SkipWithError("the sounds can't be read");
}
BENCHMARK(ReadingTheTablesOfSounds)->Unit(benchmark::kMillisecond);

void MakingASound(benchmark::State& state, const char* name) {
    const auto clip = LoadAll() ? FindSound(name) : nullptr;
    if (!clip) return state.SkipWithError("there is no such sound");
    for (auto _ : state) {
        // Waits until the sound is made. ReleaseData then gives it up, so that the next pass has
        // to make it again.
        clip->Data().Get();
        clip->ReleaseData();
    }
}
// Sounds are created on other threads, so the CPU time of this one would miss most of the work.
BENCHMARK_CAPTURE(MakingASound, OfAButton, "ui/press")->Unit(benchmark::kMillisecond)->UseRealTime();
BENCHMARK_CAPTURE(MakingASound, OfACreature, "creature_Beast_Fire_Tank_special")
    ->Unit(benchmark::kMillisecond)
    ->UseRealTime();
BENCHMARK_CAPTURE(MakingASound, OfTheLake, "music/lake")->Unit(benchmark::kMillisecond)->UseRealTime();

// A busy battle: music, fifteen effects, and a hundred idle sources.
void MixingASecond(benchmark::State& state) {
    const auto clip = LoadAll() ? FindSound("music/lake") : nullptr;
    if (!clip) return state.SkipWithError("there is no music");
    // Has the clip ready before the clock starts, so that only mixing is measured.
    clip->Data().Get();
    for (int i = 0; i < 116; ++i) {
        const auto voice = std::make_shared<mixer::Voice>();
        voice->clip = clip;
        voice->loop = true;
        // The sixteen voices that begin get pitches from 1.00 to 1.15; the other hundred only
        // lengthen the list.
        voice->pitch = 1 + float(i) / 100;
        voice->group = mixer::FindGroup("SFX");
        mixer::voices.push_back(voice);
        if (i < 16) voice->Begin(clip->Data());
    }
    std::vector<SoundFrame> out(1024);
    for (auto _ : state)
        for (int frames = 0; frames < kSampleRate; frames += int(out.size())) mixer::Mix(out.data(), int(out.size()));
    // The list belongs to the mixer, and the library may call this function several times: without
    // this, a second call would mix 232 voices.
    mixer::voices.clear();
}
BENCHMARK(MixingASecond)->Unit(benchmark::kMillisecond);

}  // namespace
