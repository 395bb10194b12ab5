#pragma once
// What every folder may know of the start of the game, and ask of it, also those below src/start/. The Kernel sets the
// values, and the GameBaseLoader does what the events ask for.
//
//   ThisStart::ReloadGame.Raise();    // the game starts afresh

#include <string>

#include "core/memory_level.h"
#include "engine/core/event.h"
#include "engine/core/loop.h"

namespace game {

struct ThisStart {
    static inline DeviceMemoryLevel MemoryLevel = DeviceMemoryLevel::Medium;
    static inline std::string SessionID;  // the same for as long as the program runs

    static inline engine::Event<> ReloadGame;
    static inline engine::Event<float> Progress;  // of the loading bar, from 0 to 1

    // The game itself has led the player to another program. When he comes back, he goes on.
    static inline bool IsAwayOnPurpose = false;

private:
    static inline const bool reset_ = engine::Loop::OnReload([] { IsAwayOnPurpose = false; });
};

}  // namespace game
