#pragma once
// The game as those who make it play it: ./play --developers. Its server knows their messages (data/messages/cheats.h),
// F1 opens their console, and two made-up people have accounts with the companies. In a player's game there is nothing
// of all this.

#include <string>

namespace game {

class DevelopersGame {
public:
    static inline bool IsOn = false;  // the program says so, before the game starts

    static void Open();  // turns it on, with the made-up people, and with buttons over the screens
    static inline bool HasButtons = false;
    static void Begin();  // at each start of the game, once there is a server

    static void ToggleStatistics();             // F4
    static void Tell(const std::string& text);  // in the console
    static void MoveTime(int days);             // for client and server, until the program ends; 0: back to today
};

}  // namespace game
