// Measures the player's collection with 600 creatures in it. Opening it may take at most 100 ms, and changing the
// filter one frame: 16 ms.
#include <benchmark/benchmark.h>

#include <thread>

#include "devtools/test_player.h"
#include "engine/anim/animated.h"
#include "engine/core/loop.h"
#include "engine/platform/device.h"
#include "engine/platform/http.h"
#include "engine/view/view.h"
#include "monsters/collection/monster_collection_system.h"
#include "monsters/collection/monster_collection_view.h"
#include "monsters/upgrade/upgrade_system.h"
#include "navigation/state_manager.h"
#include "navigation/state_root_component.h"
#include "published.h"

using namespace game;
using engine::Loop::Step;

namespace {

constexpr int kMonsters = 600;

class Player {
public:
    // The members are ready before this body runs, so the content is already published and open
    // when the game starts.
    Player() {
        engine::Animated::SetHurry(engine::Animated::Hurry::Everything);  // don't wait for transitions
        engine::SetScreen({540, 960}, 200);
        TestPlayer player = TestPlayer::Experienced();
        // The cycles of 10 and 3 both divide the 30 kinds, so creatures 0, 30, 60 and so on are
        // equal: there are 30 different ones, each 20 times.
        for (int i = 0; i < kMonsters; ++i) player.AddMonster(unsigned(i) % kKinds, 1 + i % 10, MonsterGrade(i % 3));
        const auto start = player.StartGame();
        while (!start.IsDone()) Wait();
        // Some pictures are painted when they are shown for the first time, so the screen is opened before anything is
        // measured.
        GoTo(State::MonsterCollection());
        // With a shorter list, all the times below would be too good, so the program stops
        // instead.
        if (MonsterCollectionSystem::Instance()->FilteredList.size() < kMonsters) std::abort();
        for (int frame = 0; frame < 100; ++frame) Frame();
        GoTo(State::Map());
    }
    // Returns only when the change is complete and the new screen has been drawn once, so a
    // measured opening includes its first picture.
    void GoTo(State::Type screen) {
        StateManager::ChangeState(screen);
        while (StateManager::IsChangingState()) Wait();
        Frame();
    }
    void Frame() {
        Step();
        painter_->Begin();
        engine::View::Draw(*painter_);
        painter_->End();
    }

private:
    // Lets open requests finish before the next step, which can then go on with their results.
    static void Wait() {
        Step();
        while (engine::HttpIsBusy()) std::this_thread::yield();
    }
    static constexpr unsigned kKinds = 30;
    // Declared before the painter, so it is created first and its folder is removed last.
    const Published content_;
    std::unique_ptr<engine::Painter> painter_ = engine::Painter::Offscreen(540, 960);
};

// The game starts at the first call, which each benchmark makes before its loop, so the start
// isn't measured. All of them share this one game: each has to leave it on the map, with all
// creatures in the list, as the next one expects it.
Player& ThePlayer() {
    static Player player;
    return player;
}

// Opens the screen as if for the first time: its templates are copied, and its content is loaded.
void Opens(benchmark::State& state) {
    Player& player = ThePlayer();
    for (auto _ : state) {
        state.PauseTiming();
        StateManager& screens = *StateManager::Instance();
        // Takes back what an earlier opening has loaded. The flag has to be cleared too, as the
        // screen would otherwise still count as loaded. The player is on the map here, so the
        // screen isn't in use.
        screens.Start(MonsterCollectionSystem::Instance()->UnloadStateData());
        screens.StateInfoCache.Find(State::MonsterCollection())->Loaded = false;
        player.Frame();
        state.ResumeTiming();
        player.GoTo(State::MonsterCollection());
        state.PauseTiming();
        player.GoTo(State::Map());
        // The clock has to run at the end of a pass, because the next one begins by stopping it.
        state.ResumeTiming();
    }
}
BENCHMARK(Opens)->Name("Collection/600 creatures, the first time (at most 100 ms)")->Unit(benchmark::kMillisecond);

// Here the screen stays loaded between the passes, so the difference from Opens is the cost of
// loading it.
void OpensAgain(benchmark::State& state) {
    Player& player = ThePlayer();
    for (auto _ : state) {
        player.GoTo(State::MonsterCollection());
        state.PauseTiming();
        player.GoTo(State::Map());
        state.ResumeTiming();
    }
}
BENCHMARK(OpensAgain)->Name("Collection/600 creatures, again")->Unit(benchmark::kMillisecond);

void OtherFilter(benchmark::State& state) {
    Player& player = ThePlayer();
    player.GoTo(State::MonsterCollection());
    MonsterFilterBar& bar = *MonsterCollectionSystem::Instance()->ContentComponent->MonsterFilterBar;
    int next = 0;
    for (auto _ : state) {
        // Goes through 1, 2, 3, 4, 0 and then 1 again, so no pass chooses the filter that is
        // already set.
        bar.ElementToggled(ElementType(next = (next + 1) % 5), true);
        Step();
    }
    bar.ElementToggled(ElementType::All, true);
    player.GoTo(State::Map());
}
BENCHMARK(OtherFilter)->Name("Collection/another filter (at most 16 ms)")->Unit(benchmark::kMillisecond);

void FindsUpgradable(benchmark::State& state) {
    // Called only to start the game, so that the system has the 600 creatures to look through.
    ThePlayer();
    for (auto _ : state) UpgradeSystem::Instance()->CalculateUpgradableMonster();
}
BENCHMARK(FindsUpgradable)
    ->Name("Collection/who can rise, at each change (at most 2 ms)")
    ->Unit(benchmark::kMillisecond);

void Scrolls(benchmark::State& state) {
    Player& player = ThePlayer();
    player.GoTo(State::MonsterCollection());
    engine::ScrollView& list = *MonsterCollectionSystem::Instance()->ContentComponent->ScrollView;
    float place = 0;
    for (auto _ : state) {
        place += 150;  // half a row in each frame
        // The place reaches 40,050 in the 267th pass and returns to 0, so the list jumps back to
        // its top once in 267 frames.
        if (place > 40'000) place = 0;
        list.Content()->SetAnchoredPosition({0, place});
        player.Frame();
    }
    player.GoTo(State::Map());
}
BENCHMARK(Scrolls)->Name("Collection/a frame while it scrolls fast (at most 16 ms)")->Unit(benchmark::kMillisecond);

}  // namespace
