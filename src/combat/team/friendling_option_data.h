#pragma once

#include "engine/data/describe.h"

namespace game {

// A friendling: a creature whose ability supports the player's team in one battle.
struct FriendlingOptionData {
    unsigned PID = 0;
    int Level = 0;
    int Rarity = 0;
    DESCRIBE(FriendlingOptionData, fields(PID, Level, Rarity))
};

}  // namespace game
