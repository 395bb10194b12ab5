// Measures how long the game takes to start when all content is on the disk. Loading the catalogue and the texts is
// compared with parsing their files with the JSON library alone.
#include <benchmark/benchmark.h>

#include <nlohmann/json.hpp>
#include <thread>

#include "app/frame_pacer.h"
#include "content/catalogue/content_layer.h"
#include "content/loader/data_loader.h"
#include "content/localisation/localisation_manager.h"
#include "devtools/test_player.h"
#include "engine/base/date.h"
#include "engine/base/disk_cache.h"
#include "engine/platform/http.h"
#include "engine/view/view.h"
#include "published.h"
#include "start/game_base_loader.h"
#include "start/kernel.h"
#include "start/splash_screen.h"

using namespace game;

namespace {

// The published content, and the decrypted files of its catalogue and texts.
struct Readable : Published {
    Readable() {
        engine::Folder content(Folder());
        const auto keys = builder::LoadKeys(content, "keys.json");
        for (const std::string& file : content.List()) {
            const bool is_wanted = engine::Contains(file, "/content/") || engine::Contains(file, "/localisation_data/");
            if (!is_wanted || file.starts_with("package/")) continue;
            const bool is_text = !file.ends_with(".bde.encrypted");
            const engine::CipherKey& key = is_text ? keys->Text() : keys->Content();
            const auto padding = is_text ? engine::Padding::Pkcs7 : engine::Padding::Zero;
            const auto plain = engine::Decrypt(engine::AsBytes(content.Read(file).bytes), key, padding);
            (is_text ? texts : documents).emplace_back(engine::AsText(*plain));
        }
    }
    std::vector<std::string> texts, documents;  // JSON; binary JSON
};

const Readable& Content() {
    static const Readable content;
    return content;
}

void Await(const std::function<bool()>& condition) {
    while (!condition()) engine::Loop::Step();
}

void LibraryParses(benchmark::State& state) {
    const Readable& content = Content();
    for (auto _ : state) {
        for (const std::string& text : content.texts) benchmark::DoNotOptimize(engine::Json::parse(text));
        for (const std::string& document : content.documents)
            benchmark::DoNotOptimize(engine::Json::from_bson(document, false));
    }
}
BENCHMARK(LibraryParses)
    ->Name("Content/JSON library parses the catalogue and all texts")
    ->Unit(benchmark::kMicrosecond);

void GameLoads(benchmark::State& state) {
    Content();
    for (auto _ : state) {
        state.PauseTiming();
        engine::Loop::Restart();
        DataLoader::Instance()->Initialise();
        Await([] { return DataLoader::IsLoaded; });
        state.ResumeTiming();

        LocalisationManager::Instance()->LoadLocalisationData();
        Await([] { return LocalisationManager::Instance()->IsLoaded; });
        ContentLayer::Instance()->Start(ContentLayer::Instance()->LoadContentData());
        Await([] { return ContentLayer::Instance()->IsInitialised; });
    }
}
BENCHMARK(GameLoads)->Name("Content/the game loads them (at most three times)")->Unit(benchmark::kMicrosecond);

// Measures the whole start up to the first screen, for a returning player. The measured time is the processor's work.
// The counter "played" is how long the player waits if this work fits into the frames of the opening: less than 2
// seconds.
void GameStarts(benchmark::State& state) {
    Content();
    engine::Loop::Restart();
    const engine::Async<bool> first_evening = TestPlayer().StartGame();
    Await([&] { return first_evening.IsDone(); });
    for (auto _ : state) {
        engine::Loop::Restart();
        engine::SetDeviceClock(
            [start = engine::UtcNow()] { return start + engine::TimeSpan::FromSeconds(engine::Clock::RealNow()); });
        Kernel::Boot();
        app::FramePacer pace;
        do {
            pace.Watch();
            engine::Loop::Step(pace.Frame());
            while (engine::HttpIsBusy()) std::this_thread::yield();
        } while (!GameBaseLoader::Instance()->Loaded || SplashScreen::IsShown());
        state.counters["played"] = engine::Clock::RealNow();
        engine::SetDeviceClock({});
    }
}
BENCHMARK(GameStarts)->Name("Start/up to the first screen")->Unit(benchmark::kMillisecond)->UseRealTime();

// Draws the opening, while the game loads between its frames. Returns how many milliseconds it took to draw each frame.
std::vector<double> DrawOpening(engine::Painter& painter) {
    std::vector<double> draw_times;
    engine::Loop::Restart();
    Kernel::Boot();
    do {
        engine::Loop::Step(1.0 / 60);
        const auto start = std::chrono::steady_clock::now();
        painter.Begin();
        engine::View::Draw(painter);
        painter.End();
        draw_times.push_back(
            std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now() - start).count());
    } while (SplashScreen::IsIntroducing());
    return draw_times;
}

void OpeningIsDrawn(benchmark::State& state) {
    engine::SharedDiskCache().Open(Content().Folder() / "painted");
    const auto painter = engine::Painter::Offscreen(540, 960);
    DrawOpening(*painter);  // the first time, the lake has to be painted
    std::vector<double> draw_times;
    for (auto _ : state) draw_times = DrawOpening(*painter);
    state.counters["pictures"] = double(draw_times.size());
    state.counters["slowest_ms"] = *std::ranges::max_element(draw_times);
}
BENCHMARK(OpeningIsDrawn)->Name("Start/the opening is drawn")->Unit(benchmark::kMillisecond)->UseRealTime();

}  // namespace
