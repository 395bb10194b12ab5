// Measures the frames of a full screen, the gallery. At 60 frames per second, each may take 16 ms.

#include <benchmark/benchmark.h>

#include <cstdlib>

#include "allocations.h"
#include "engine/core/loop.h"
#include "engine/core/scene.h"
#include "engine/platform/device.h"
#include "engine/platform/files.h"
#include "engine/ui/event_system.h"
#include "engine/ui/finger.h"
#include "engine/ui/scroll_view.h"
#include "engine/view/view.h"

using namespace engine;

namespace {

// Before each benchmark, the fixture restarts the loop, opens the assets, loads the gallery and
// runs 100 frames so that it can settle. The benchmarks then time single steps, with or without
// drawing into an offscreen picture. A package or scene that doesn't load ends the program, since
// the times of an empty screen would mean nothing.
class FrameBench : public benchmark::Fixture {
public:
    void SetUp(const benchmark::State&) override {
        Loop::Restart();
        if (!OpenPackage(ASSETS_FOLDER)) std::abort();
        SetScreen({540, 960}, 200);
        EventSystem::Make();
        const Async<Scene*> scene = Scene::Load("gallery");
        if (!Loop::RunUntil([&] { return scene.IsDone(); })) std::abort();
        Loop::RunFrames(100);
    }
    void TearDown(const benchmark::State&) override { Loop::Restart(); }

    void Draw() {
        painter_->Begin();
        View::Draw(*painter_);
        painter_->End();
    }

private:
    std::unique_ptr<Painter> painter_ = Painter::Offscreen(540, 960);
};

BENCHMARK_DEFINE_F(FrameBench, Idle)(benchmark::State& state) {
    const size_t before = allocations;
    for (auto _ : state) Loop::Step(1.0 / 60);
    // Compares the count over all iterations, so a single allocation in any of them fails the
    // benchmark.
    if (allocations != before) state.SkipWithError("an idle frame allocates memory");
}
BENCHMARK_REGISTER_F(FrameBench, Idle)->Name("Frame/Idle, without a single allocation")->Unit(benchmark::kMicrosecond);

BENCHMARK_DEFINE_F(FrameBench, Drawn)(benchmark::State& state) {
    for (auto _ : state) {
        Loop::Step(1.0 / 60);
        Draw();
    }
}
BENCHMARK_REGISTER_F(FrameBench, Drawn)->Name("Frame/Drawn by the processor")->Unit(benchmark::kMillisecond);

BENCHMARK_DEFINE_F(FrameBench, Scrolled)(benchmark::State& state) {
    Finger::Tap("List page");
    // Gives the page a second to open before its list is looked up.
    Loop::RunFrames(60);
    auto* list = Object::Find("Long list")->GetInChildren<ScrollView>();
    for (auto _ : state) {
        // Set anew before each step, so that the list doesn't slow down between frames. The
        // position decides the direction: below 0.1 it is -3000, otherwise 3000.
        list->SetVelocity({0, list->NormalizedPosition().y < 0.1f ? -3000.0f : 3000.0f});
        Loop::Step(1.0 / 60);
        Draw();
    }
}
BENCHMARK_REGISTER_F(FrameBench, Scrolled)->Name("Frame/Drawn while its list moves")->Unit(benchmark::kMillisecond);

}  // namespace
