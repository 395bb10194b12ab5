#pragma once
// The main loop: one frame is a fixed order of phases. Input, animation, drawing and the like hang themselves into
// their phase; tests step frames by hand and need neither a window nor time.
//
//   Loop::Step();                                         // one frame of 1/30 s
//   Loop::RunUntil([&] { return panel->IsOpen(); });      // at most 1000 frames

#include <functional>

namespace engine {

enum class Phase {
    Posted,      // what other threads handed over, first thing in a frame
    Input,       // after the physics steps: pointer, gestures, clicks
    Animate,     // after Update and the tasks: animators, skeletons, particles and their events
    Draw,        // after LateUpdate: layout, then the picture
    EndOfFrame,  // after the tasks that wait for it: destroyed objects have left, preferences are saved
};

namespace Loop {

void Step(double seconds = 1.0 / 30);
bool RunUntil(const std::function<bool()>& condition, int most_frames = 1000);
void RunFrames(int count);

// Calls in one phase run in the order in which they were added. They last as long as the program.
void On(Phase phase, std::function<void()> call);

// At the end of the running frame every component hears OnPause(true), then OnQuit. After that singletons answer none,
// what still waits is freed, and no frame runs any more.
void Quit();
inline constinit bool quitting = false;
inline bool IsQuitting() {
    return quitting;
}

// Values that a game reload sets back register that next to their definition.
//   static const bool reset = Loop::OnReload([] { best_score = 0; });
bool OnReload(std::function<void()> reset);
void ResetForReload();

// Back to the state of a fresh start: no objects, no scenes but the boot scene, clocks at 0. For tests.
void Restart();

}  // namespace Loop
}  // namespace engine
