#pragma once
// An opponent for the arena: another player's stored teams, or teams that the game made up.

#include <string>
#include <vector>

#include "data/records/team.h"

namespace game {

struct PlayerRequestResponse {
    std::string PlayerName, PlayerRegion, PlayerAvatar;
    int Trophies = 0;
    bool IsRealPlayer = false;
    std::vector<Team> Teams;  // one for each round
};

}  // namespace game
