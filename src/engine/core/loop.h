#pragma once
// The main loop: each frame runs a fixed order of phases. Input, animation, layout and so on add their calls to a
// phase. Tests run single frames, and need neither a window nor real time.
//
//   Loop::Step();                                         // one frame of 1/30 s
//   Loop::RunUntil([&] { return panel->IsOpen(); });      // at most 1000 frames

#include <functional>

namespace engine {

enum class Phase {
    Posted,      // at the start of a frame, after the calls that PostToMain has queued
    Input,       // after the physics steps: pointer, gestures, clicks
    Animate,     // after Update and the tasks: motions, animators, skeletons, particles and their events
    Draw,        // after LateUpdate: layout. The window draws the picture once the frame is over
    EndOfFrame,  // after the tasks that await EndOfFrame(), when destroyed objects have been freed
};

namespace Loop {

void Step(double seconds = 1.0 / 30);
bool RunUntil(const std::function<bool()>& condition, int most_frames = 1000);
void RunFrames(int count);

// Adds a call to a phase. Calls of one phase run in the order in which they were added, and can't be removed.
void On(Phase phase, std::function<void()> call);

// Ends the program after the current frame, or at once between two frames: the components of all loaded scenes get
// OnPause(true), then OnQuit. After that, singletons return null, waiting coroutines are freed, and no frame runs.
void Quit();
inline constinit bool quitting = false;
inline bool IsQuitting() {
    return quitting;
}

// Adds a function that resets a static value when the game reloads. Call this next to the definition of the value:
//   static const bool reset = Loop::OnReload([] { best_score = 0; });
bool OnReload(std::function<void()> reset);
void ResetForReload();

// Returns to a fresh start: no objects, no scenes but the boot scene, clocks at 0. For tests and tools.
void Restart();

}  // namespace Loop
}  // namespace engine
