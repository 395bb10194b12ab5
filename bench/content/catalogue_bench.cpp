// A start of the game with all its content on the disk: reading the whole catalogue and all texts, beside the JSON
// library's own parse of the same bytes.
#include <benchmark/benchmark.h>

#include <filesystem>
#include <nlohmann/json.hpp>
#include <thread>

#include "build.h"
#include "content/catalogue/content_layer.h"
#include "content/config/build_settings.h"
#include "content/loader/data_loader.h"
#include "content/localisation/localisation_manager.h"
#include "engine/base/date.h"
#include "engine/base/log.h"
#include "engine/platform/http.h"
#include "engine/platform/preferences.h"
#include "start/game_base_loader.h"
#include "start/kernel.h"
#include "start/splash_screen.h"

using namespace game;

namespace {

// The default content, as it is published, in a folder for this run.
class Published {
public:
    Published() {
        engine::SetLogLevel(engine::LogLevel::Error);
        engine::Folder content(root_ / "content");
        const engine::Folder sources(std::string(ASSETS_FOLDER) + "/content", true);
        std::filesystem::create_directories(content.Root());
        std::filesystem::create_directories(root_ / "player");
        const auto keys = builder::LoadKeys(content, "keys.json");
        if (!keys || !builder::Build(sources, *keys, content)) std::abort();
        if (!engine::OpenPackage(ASSETS_FOLDER)) std::abort();
        if (!OpenContent(content.Root()) || !engine::OpenPlayerData(root_ / "player")) std::abort();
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
    ~Published() { std::filesystem::remove_all(root_); }

    std::vector<std::string> texts, documents;

private:
    static std::filesystem::path NewFolder() {
        std::string name = (std::filesystem::temp_directory_path() / "bench-XXXXXX").string();
        return mkdtemp(name.data());
    }
    const std::filesystem::path root_ = NewFolder();
};

const Published& Content() {
    static const Published content;
    return content;
}

void Await(const std::function<bool()>& condition) {
    while (!condition()) engine::Loop::Step();
}

void LibraryParses(benchmark::State& state) {
    const Published& content = Content();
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

// The whole way from nothing to the first screen, as a returning player goes it. The time is the work; "played" is how
// long he waits on a machine that does it beside the opening: under 2 seconds.
void GameStarts(benchmark::State& state) {
    Content();
    engine::Preferences::SetInt("TermsAccepted", 1);
    for (auto _ : state) {
        engine::Loop::Restart();
        engine::SetDeviceClock(
            [start = engine::UtcNow()] { return start + engine::TimeSpan::FromSeconds(engine::Clock::RealNow()); });
        Kernel::Boot();
        do {
            engine::Loop::Step(1.0 / 60);
            while (engine::HttpIsBusy()) std::this_thread::yield();
        } while (!GameBaseLoader::Instance()->Loaded || SplashScreen::IsShown());
        state.counters["played"] = engine::Clock::RealNow();
        engine::SetDeviceClock({});
    }
}
BENCHMARK(GameStarts)->Name("Start/up to the first screen")->Unit(benchmark::kMillisecond)->UseRealTime();

}  // namespace
