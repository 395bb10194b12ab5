#pragma once
// An opponent for the arena: another player's stored teams, or teams that the game made up.

#include <memory>
#include <string>
#include <vector>

namespace game {

class MonsterInitData;

struct Team {
    std::vector<std::shared_ptr<MonsterInitData>> MonsterDataList;
};

struct PlayerRequestResponse {
    std::string PlayerName, PlayerRegion, PlayerAvatar;
    int Trophies = 0;
    bool IsRealPlayer = false;
    std::vector<Team> Teams;  // one for each round
};

}  // namespace game
