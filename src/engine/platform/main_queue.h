#pragma once
// Runs calls from other threads on the main thread, because game code only runs there.

#include <functional>

namespace engine {

// Queues a call from any thread for the start of the next frame. Calls that it posts itself run one frame later.
void PostToMain(std::function<void()> call);
bool OnMainThread();  // the thread that started the program

void RunPosted();  // for the main loop

}  // namespace engine
