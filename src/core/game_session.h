#pragma once
// The state of the current start of the game, and two events for the code in src/start/. They are here so that folders
// below src/start/ can use them. The Kernel sets MemoryLevel and SessionID, and the GameBaseLoader handles the events.
//
//   GameSession::ReloadGame.Raise();    // reloads the game

#include <string>

#include "core/memory_level.h"
#include "engine/core/event.h"
#include "engine/core/loop.h"

namespace game {

struct GameSession {
    static inline DeviceMemoryLevel MemoryLevel = DeviceMemoryLevel::Medium;
    static inline std::string SessionID;  // stays the same until the program ends

    static inline engine::Event<> ReloadGame;
    static inline engine::Event<float> Progress;  // of the loading bar, from 0 to 1

    // The game has sent the player to another program, for example to sign in. It must not reload when they return.
    static inline bool IsAwayOnPurpose = false;

private:
    static inline const bool reset_ = engine::Loop::OnReload([] { IsAwayOnPurpose = false; });
};

}  // namespace game
