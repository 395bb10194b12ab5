/*
 * Runs the frames of the program in a fixed order: time, posted calls, physics, input, updates,
 * drawing and the freeing of destroyed objects. Other code hooks into the phases with On, and Step
 * runs these calls between the steps for objects and tasks. Quit only sets a flag during a frame,
 * which Step checks at its end.
 */
#include "engine/core/loop.h"

#include <algorithm>
#include <array>
#include <vector>

#include "engine/core/call_each.h"
#include "engine/core/event.h"
#include "engine/core/scene.h"
#include "engine/platform/main_queue.h"

namespace engine::Loop {
namespace {

struct State {
    std::array<std::vector<std::function<void()>>, 5> calls;
    std::vector<std::function<void()>> resets;
    double physics_time = 0;
    bool in_frame = false;
    bool quit_asked = false;
};

// Created on first use, because OnReload and On may be called while static values are still being
// initialized.
State& LoopState() {
    static auto* state = new State;
    return *state;
}

void Run(const std::vector<std::function<void()>>& calls) {
    for (size_t i = 0; i < calls.size(); ++i) {
        try {
            calls[i]();
        } catch (...) {
            event::LogFailure();
        }
        // Tasks that a call has made ready continue before the next call, not after the whole
        // phase.
        task::RunReady();
    }
}

void Run(Phase phase) {
    Run(LoopState().calls[size_t(phase)]);
}

void RunPhysics() {
    State& state = LoopState();
    state.physics_time += double(Clock::Delta());
    // Ten steps at most: catching up completely after a long stall would stall the game again.
    state.physics_time = std::min(state.physics_time, 10.0 * double(Clock::PhysicsStep()));
    // The rest is kept for the next frame: with frames of 1/30 s and steps of 0.02 s, the first
    // frame runs one step and keeps 0.0133 s, and the second runs two.
    while (state.physics_time >= double(Clock::PhysicsStep())) {
        state.physics_time -= double(Clock::PhysicsStep());
        objects::PhysicsStep();
        task::RunQueue(task::PhysicsStepQueue());
    }
}

void QuitNow() {
    objects::CallEach([](Component& component) { component.OnPause(true); });
    objects::CallEach([](Component& component) { component.OnQuit(); });
    // Set after the callbacks, so that IsQuitting() is still false in OnPause and OnQuit, but true
    // while the tasks are being stopped.
    quitting = true;
    objects::Tell([](Component& component) { component.StopAllTasks(); });
    task::StopAsyncs();
}

}  // namespace

void Step(double seconds) {
    if (quitting) return;
    LoopState().in_frame = true;
    Clock::Advance(seconds);
    task::BeginFrame();
    RunPosted();
    task::RunReady();
    Run(Phase::Posted);
    objects::StartNew();
    RunPhysics();
    Run(Phase::Input);
    // Components that the input calls have created get OnStart before their first Update.
    objects::StartNew();
    objects::Update();
    task::RunFrameWaits();
    Run(Phase::Animate);
    objects::StartNew();
    objects::LateUpdate();
    Run(Phase::Draw);
    task::RunQueue(task::EndOfFrameQueue());
    objects::FreeDestroyed();
    Run(Phase::EndOfFrame);
    LoopState().in_frame = false;
    if (LoopState().quit_asked) QuitNow();
}

bool RunUntil(const std::function<bool()>& condition, int most_frames) {
    for (int frame = 0; frame < most_frames; ++frame) {
        if (condition()) return true;
        Step();
    }
    // Checked once more, because the last frame may have met the condition.
    return condition();
}

void RunFrames(int count) {
    for (int frame = 0; frame < count; ++frame) Step();
}

void On(Phase phase, std::function<void()> call) {
    LoopState().calls[size_t(phase)].push_back(std::move(call));
}

void Quit() {
    if (std::exchange(LoopState().quit_asked, true)) return;
    if (!LoopState().in_frame) QuitNow();
}

bool OnReload(std::function<void()> reset) {
    LoopState().resets.push_back(std::move(reset));
    return true;
}

void ResetForReload() {
    Run(LoopState().resets);
}

void Restart() {
    // Must come first: while `quitting` is set, Step returns at once, and the frames below would
    // free nothing.
    quitting = LoopState().quit_asked = false;
    LoopState().physics_time = 0;
    task::StopAsyncs();
    std::vector<Scene*> scenes(Scene::Loaded().rbegin(), Scene::Loaded().rend());
    for (Scene* scene : scenes) {
        // The boot scene stays loaded and only loses its roots. Destroy takes a root out of the
        // list at once, so the loop ends.
        if (scene != Scene::Boot())
            Scene::Unload(scene);
        else
            while (!scene->Roots().empty()) scene->Roots().back()->Destroy();
    }
    // These frames run the last callbacks of the destroyed objects and free them. They also
    // advance the clocks, which are therefore reset last.
    RunFrames(3);
    task::StopAsyncs();
    ResetForReload();
    Clock::Restart();
}

}  // namespace engine::Loop
