#pragma once
// The main record of a player.

namespace game {

class UserData {
public:
    int starter_pid = -1;  // the first creature that the player chose; -1: none yet
};

}  // namespace game
