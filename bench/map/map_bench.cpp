// The map as the player meets it: coming from the town may take 300 ms, a frame while he drags along the way 16 ms.
#include <benchmark/benchmark.h>

#include <thread>

#include "core/state/state_manager.h"
#include "devtools/made_up_player.h"
#include "engine/anim/animated.h"
#include "engine/core/loop.h"
#include "engine/platform/device.h"
#include "engine/platform/http.h"
#include "engine/ui/gesture.h"
#include "engine/view/view.h"
#include "map/map_manager.h"
#include "published.h"

using namespace game;

namespace {

constexpr engine::Vec2 kScreen{540, 960};

class Player {
public:
    Player() {
        engine::Animated::SetHurry(engine::Animated::Hurry::Everything);  // the curtain takes no time
        engine::SetScreen(kScreen, 200);
        const auto start = MadeUpPlayer::Experienced().StartGame();
        while (!start.IsDone()) Wait();
        // What is painted when it is first seen is there afterwards.
        for (const State::Type screen : {State::Type(State::Map()), State::Type(State::Hub())}) {
            GoTo(screen);
            for (int frame = 0; frame < 100; ++frame) Frame();
        }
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
    std::unique_ptr<engine::Painter> painter_ = engine::Painter::Offscreen(int(kScreen.x), int(kScreen.y));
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
    player.GoTo(State::Map());
    const int from = MapManager::Instance()->CurrentNodeIndex;
    int step = 0;
    bool has_moved = false;
    for (auto _ : state) {  // half a screen down, and again: back along the way, and then forwards
        const float part = float(step % 20) / 20, side = step / 200 % 2 ? 1.0f : -1.0f;
        const engine::Vec2 finger{kScreen.x / 2, kScreen.y * (0.5f + side * (part - 0.5f) * 0.5f)};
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
}
BENCHMARK(Drags)->Name("Map/a frame while it is dragged (at most 16 ms)")->Unit(benchmark::kMillisecond)->MinTime(3);

}  // namespace
