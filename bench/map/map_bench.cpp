// Measures the map: opening it from the town may take at most 300 ms, and a frame while the player drags it 16 ms.
#include <benchmark/benchmark.h>

#include <thread>

#include "devtools/test_player.h"
#include "engine/anim/animated.h"
#include "engine/core/loop.h"
#include "engine/platform/device.h"
#include "engine/platform/http.h"
#include "engine/ui/gesture.h"
#include "engine/view/view.h"
#include "map/map_manager.h"
#include "navigation/state_manager.h"
#include "published.h"

using namespace game;

namespace {

class Player {
public:
    Player() {
        engine::Animated::SetHurry(engine::Animated::Hurry::Everything);  // don't wait for transitions
        ShowOn(540);
        const auto start = TestPlayer::Experienced().StartGame();
        while (!start.IsDone()) Wait();
        // Some pictures are painted when they are shown for the first time, so both screens are opened before anything
        // is measured.
        for (const State::Type screen : {State::Type(State::Map()), State::Type(State::Hub())}) {
            GoTo(screen);
            for (int frame = 0; frame < 100; ++frame) Frame();
        }
    }
    void ShowOn(int width) {
        const int height = width * 16 / 9;
        engine::SetScreen({float(width), float(height)}, 200);
        painter_ = engine::Painter::Offscreen(width, height);
    }
    void GoTo(State::Type screen) {
        StateManager::ChangeState(screen);
        while (StateManager::IsChangingState()) Wait();
        Frame();
    }
    void Frame() {
        engine::Loop::Step();
        painter_->Begin();
        engine::View::Draw(*painter_);
        painter_->End();
    }

private:
    static void Wait() {
        engine::Loop::Step();
        while (engine::HttpIsBusy()) std::this_thread::yield();
    }
    const Published content_;
    std::unique_ptr<engine::Painter> painter_;
};

Player& ThePlayer() {
    static Player player;
    return player;
}

void Enters(benchmark::State& state) {
    Player& player = ThePlayer();
    for (auto _ : state) {
        player.GoTo(State::Map());
        state.PauseTiming();
        player.GoTo(State::Hub());
        state.ResumeTiming();
    }
}
BENCHMARK(Enters)->Name("Map/from the town (at most 300 ms)")->Unit(benchmark::kMillisecond);

void Drags(benchmark::State& state) {
    Player& player = ThePlayer();
    player.ShowOn(int(state.range(0)));
    player.GoTo(State::Map());
    const engine::Vec2 screen = engine::Device().screen_size;
    const int from = MapManager::Instance()->CurrentNodeIndex;
    int step = 0;
    bool has_moved = false;
    for (auto _ : state) {  // half a screen at a time: ten times in one direction, then ten times in the other
        const float part = float(step % 20) / 20, side = step / 200 % 2 ? 1.0f : -1.0f;
        const engine::Vec2 finger{screen.x / 2, screen.y * (0.5f + side * (part - 0.5f) * 0.5f)};
        if (step % 20 == 0)
            engine::Gestures::TouchDown(finger);
        else
            engine::Gestures::TouchMoved(finger);
        if (++step % 20 == 0) engine::Gestures::TouchUp(finger);
        player.Frame();
        has_moved |= MapManager::Instance()->CurrentNodeIndex != from;
    }
    if (step > 200 && !has_moved) state.SkipWithError("The map stands still");
    engine::Gestures::Reset();
    player.GoTo(State::Hub());
    player.ShowOn(540);
}
BENCHMARK(Drags)
    ->Name("Map/a frame while it is dragged (at most 16 ms)")
    ->Arg(540)
    ->Arg(1080)
    ->Unit(benchmark::kMillisecond)
    ->MeasureProcessCPUTime()
    ->UseRealTime()
    ->MinTime(3);

}  // namespace
