#pragma once
// The developers' version of the game: ./play --developers. Its server accepts the requests in data/messages/cheats.h,
// F1 opens the console, and developers can sign in as two made-up people, each with an account at an identity provider.
// A player's game has none of this.

#include <string>

namespace game {

class DeveloperMode {
public:
    static inline bool IsOn = false;  // set by the program before the game starts

    static void Open();  // turns this mode on, with the made-up people, and buttons over some screens
    static inline bool HasButtons = false;
    static void Begin();  // call it at each start of the game, once the server exists

    static void ToggleStatistics();             // F4
    static void Tell(const std::string& text);  // writes to the console; no-op if this mode is off
    static void MoveTime(int days);  // moves the clock of client and server, until the program ends; 0: back to today
};

}  // namespace game
