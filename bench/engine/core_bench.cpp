// Measures what the engine's core costs, compared with the plain C++ that it wraps.

#include <benchmark/benchmark.h>

#include <functional>
#include <vector>

#include "../bare.h"
#include "engine/core/event.h"
#include "engine/core/loop.h"
#include "engine/core/object.h"

namespace {

using namespace engine;

// Most engine features here are timed next to a plain counterpart that does the same work:
// resuming coroutines, updating components, calling handlers. Hiding a screen and destroying
// objects stand alone. Benchmarks that create objects restart the loop before and after, so that
// none inherits objects from another, and they keep the set-up out of the timed part.
constexpr int kTasks = 100000;
constexpr int kComponents = 10000;

// ---- A task that waits for the next frame, compared with a plain coroutine handle ----

Bare CountBare(int64_t& count) {
    // Has no end, so each resume counts once and suspends again. The frame doesn't go away by
    // itself; whoever holds the handle has to destroy it.
    for (;;) {
        ++count;
        co_await std::suspend_always();
    }
}

Routine CountFrames(int64_t& count) {
    for (;;) {
        ++count;
        co_await NextFrame();
    }
}

struct Host : Component {};

void BareHandles(benchmark::State& state) {
    int64_t count = 0;
    std::vector<Bare> all;
    // Bare starts suspended, so nothing is counted until the first resume. The coroutines keep a
    // reference to count, which therefore has to outlive them.
    for (int i = 0; i < kTasks; ++i) all.push_back(CountBare(count));
    for (auto _ : state)
        for (const Bare& coroutine : all) coroutine.handle.resume();
    for (const Bare& coroutine : all) coroutine.handle.destroy();
}
BENCHMARK(BareHandles)->Unit(benchmark::kMillisecond);

void WaitingTasks(benchmark::State& state) {
    Loop::Restart();
    int64_t count = 0;
    auto* host = Object::Create("Host")->Add<Host>();
    for (int i = 0; i < kTasks; ++i) host->Start(CountFrames(count));
    for (auto _ : state) Loop::Step();
    // The tasks refer to the local count, so they mustn't run on after this function returns.
    Loop::Restart();
}
BENCHMARK(WaitingTasks)->Unit(benchmark::kMillisecond);

// ---- Updating components, compared with a loop of virtual calls ----

struct Spinner : Component {
    void Update() override { angle += 1; }
    float angle = 0;
};

void VirtualCalls(benchmark::State& state) {
    Loop::Restart();
    std::vector<Component*> all;
    for (int i = 0; i < kComponents; ++i) all.push_back(Object::Create("Spinner")->Add<Spinner>());
    for (auto _ : state)
        for (Component* component : all) component->Update();
    Loop::Restart();
}
BENCHMARK(VirtualCalls)->Unit(benchmark::kMicrosecond);

void UpdatingComponents(benchmark::State& state) {
    Loop::Restart();
    for (int i = 0; i < kComponents; ++i) Object::Create("Spinner")->Add<Spinner>();
    // Lets the new components get through their first frames, so that the loop below measures
    // plain updates.
    Loop::RunFrames(2);
    // Calls the update of the objects alone and not a whole step, to stay comparable with
    // VirtualCalls.
    for (auto _ : state) objects::Update();
    Loop::Restart();
}
BENCHMARK(UpdatingComponents)->Unit(benchmark::kMicrosecond);

// ---- Hiding and showing a screen of two thousand components; destroying ten thousand objects ----

void HidingAndShowing(benchmark::State& state) {
    Loop::Restart();
    Object* screen = Object::Create("Screen");
    for (int i = 0; i < 2000; ++i) Object::Create("Spinner", screen)->Add<Spinner>();
    Loop::RunFrames(2);
    for (auto _ : state) {
        // Hiding and showing are timed as a pair, which leaves the screen active for the next
        // iteration.
        screen->SetActive(false);
        screen->SetActive(true);
    }
    Loop::Restart();
}
BENCHMARK(HidingAndShowing)->Unit(benchmark::kMicrosecond);

void DestroyingChildren(benchmark::State& state) {
    Loop::Restart();
    Object* list = Object::Create("List");
    for (auto _ : state) {
        state.PauseTiming();
        // The rows have to be built anew for each iteration, because the timed part destroys them.
        // Building them and stepping once happens while the clock is paused.
        for (int i = 0; i < kComponents; ++i) Object::Create("Row", list)->Add<Spinner>();
        Loop::Step();
        state.ResumeTiming();
        list->DestroyChildren();
        // Called here so that freeing the objects is part of the measured time and not left for
        // the next step, which isn't timed.
        objects::FreeDestroyed();
    }
    Loop::Restart();
}
BENCHMARK(DestroyingChildren)->Unit(benchmark::kMicrosecond);

// ---- Raising an event with ten handlers, compared with ten std::function calls ----

void TenFunctions(benchmark::State& state) {
    int64_t sum = 0;
    std::vector<std::function<void(int)>> all(10, [&sum](int number) { sum += number; });
    for (auto _ : state)
        for (const auto& function : all) function(1);
    benchmark::DoNotOptimize(sum);
}
BENCHMARK(TenFunctions);

void EventWithTenHandlers(benchmark::State& state) {
    int64_t sum = 0;
    SubscriptionOwner guard;
    Event<int> event;
    for (int i = 0; i < 10; ++i) event.Add(&guard, [&sum](int number) { sum += number; });
    for (auto _ : state) event.Raise(1);
    benchmark::DoNotOptimize(sum);
}
BENCHMARK(EventWithTenHandlers);

}  // namespace
