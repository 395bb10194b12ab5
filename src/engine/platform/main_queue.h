#pragma once
// The way back from other threads: game code runs on the main thread only.

#include <functional>

namespace engine {

// From any thread: the call runs at the start of the next frame, in order. Calls posted meanwhile wait one more.
void PostToMain(std::function<void()> call);
bool OnMainThread();  // the thread that started the program

void RunPosted();  // for the main loop

}  // namespace engine
