#pragma once
// Restless players: they tap whatever can be tapped, some of it twice, drag, go back, and are offline now and then.
// Wherever that leads, each must find the way back to the map, client and server must have the same records, and the
// next start must show the same as before. Players who only fight skip some of these checks. Unless an option says
// otherwise, every second player is new to the game, and the others have some of everything.

#include <optional>
#include <string>

#include "content/types/state_type.h"
#include "devtools/hand.h"
#include "devtools/test_player.h"
#include "engine/base/date.h"

namespace trial {

struct Restlessness {
    bool fights = false;  // they only fight, one battle after the other
    bool duels = false;   // with `fights`: only in the arena
    // With `fights`: how they play to win, on all three roads. If empty, they tap at random.
    std::optional<game::Hand> hand;
    bool early = false;           // they have won few battles, so that some places are still closed
    game::State::Type favourite;  // the screen where they go again and again
    std::string as;               // the folder of a player whose game they continue
    engine::DateTime on;          // with `as`: the earliest evening; each player continues 0 to 39 days after it
    bool tells = false;           // prints most of what they do
};

// Runs each player in a process of their own. Prints which players got stuck or lost something, and returns how many.
int PlayRestlessly(int first, int players, const Restlessness& restlessness);

// Returns a player who has some of everything, but has won only this many battles.
game::TestPlayer OnTheWay(int battles);

}  // namespace trial
