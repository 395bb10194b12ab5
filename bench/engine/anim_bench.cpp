// Measures a frame with many things that move: animators that play a clip, and tweens.

#include <benchmark/benchmark.h>

#include "engine/anim/animator.h"
#include "engine/anim/motion.h"
#include "engine/core/loop.h"

namespace {

using namespace engine;

// Each benchmark fills a restarted loop with this many objects, times single steps of it, and
// restarts it again, so that its objects don't slow down the next benchmark.
constexpr int kThings = 2000;

struct Other : Component {};

void Animators(benchmark::State& state) {
    Loop::Restart();
    // The clip loops, so the animators don't come to rest however many steps are measured. The
    // scale goes from 1 to 1.04 at 0.8 and is back at 1 at 1.6.
    ClipSet::Define("breathing", R"({"clips": {"Idle": {
        "loop": true, "moves": [{"move": "scale", "keys": [[0, 1], [0.8, 1.04], [1.6, 1]]}]}}})");
    for (int i = 0; i < kThings; ++i) {
        Object* object = Object::Create("Thing");
        for (int other = 0; other < 5; ++other) object->Add<Other>();
        object->Add<Animator>()->SetClips("breathing");
    }
    for (auto _ : state) Loop::Step();
    Loop::Restart();
}
BENCHMARK(Animators)->Unit(benchmark::kMicrosecond);

void Tweens(benchmark::State& state) {
    Loop::Restart();
    for (int i = 0; i < kThings; ++i) Motion::Move(Object::Create("Thing"), {100, 100}, 1e9f);
    for (auto _ : state) Loop::Step();
    Loop::Restart();
}
BENCHMARK(Tweens)->Unit(benchmark::kMicrosecond);

}  // namespace
