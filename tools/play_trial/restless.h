#pragma once
// Players with restless fingers: they tap whatever can be tapped, some of it twice, drag, go back, and are offline now
// and then. Wherever that leads, each must find back to the map, the server must know him as his game does, and the next
// start must show him what he saw before. Every second one is new to the game, the others have some of everything.

#include <optional>
#include <string>

#include "content/types/state_type.h"
#include "devtools/hand.h"
#include "devtools/made_up_player.h"
#include "engine/base/date.h"

namespace trial {

struct Restlessness {
    bool fights = false;             // nothing else, one battle after the other
    bool duels = false;              // the same in the arena
    std::optional<game::Hand> hand;  // of those who want to win their battles, on all three roads
    bool early = false;              // each has won a few battles, so that some places are still closed
    game::State::Type favourite;     // the screen where they go again and again
    std::string as;                  // the folder of a player in whose place they play
    engine::DateTime on;             // the evening on which he was left
    bool tells = false;              // each tap
};

// Each in a process of his own. Returns how many were stuck or lost something, and says who.
int PlayRestlessly(int first, int players, const Restlessness& restlessness);

// Somebody who has some of everything, but has won only so many battles.
game::MadeUpPlayer OnTheWay(int battles);

}  // namespace trial
